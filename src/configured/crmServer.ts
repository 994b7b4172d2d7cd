import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import type { Exchange } from '@/platform/exchange'
import { http } from '@/services/http'

// The CRM web server describes modules that the app has no screens for: their lists and their forms.

/** An element of a description. Which fields it has depends on its type. */
export interface ConfItem {
  type: string
  seq?: number | string
  name?: string
  url?: string
}

/** The address of something on the CRM web server. What lies on another server is refused. */
export function crmUrl(path: string): string {
  const url = new URL(ROOT.CRMIP + path)
  if (url.origin !== new URL(ROOT.CRMIP).origin) throw new Error(`not on the CRM web server: ${path}`)
  return url.href
}

/** Paths in descriptions lie on the business server, whatever they look like. */
export const businessUrl = (path: string): string => ROOT.__URL__ + path

/** Takes the reply as it is written, and follows no way to another server. */
const asText: Exchange = async (url, init) => {
  const reply = await fetch(url, { ...init, redirect: 'error' })
  return { ok: reply.ok, status: reply.status, statusText: reply.statusText, data: await reply.text() }
}

export const getText = async (path: string, params?: Record<string, unknown>): Promise<string> =>
  http.get<never, string>(crmUrl(path), params, { exchange: asText })

/** The description of a list or form; in its place an object with the reason why there is none. */
export async function getExtConfig<Item extends ConfItem>(objCode: string): Promise<Item[] | { error?: string }> {
  const params = { objCode, corpId: root.user.corpid, confType: 'mobile' }
  return JSON.parse(await getText('/action/portal/autoCfgItem/getExtConfig', params)) as Item[] | { error?: string }
}

export const bySeq = <Item extends ConfItem>(items: Item[]): Item[] => [...items].sort((a, b) => Number(a.seq ?? 0) - Number(b.seq ?? 0))
