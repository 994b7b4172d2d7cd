import { showAlert } from '@/app/alert'
import { isPhone } from '@/app/config'
import { root } from '@/app/state'
import { getItem, removeItem, setItem, type StorageKey } from '@/platform/storage'
import { dbGetItem, dbRemoveItem, dbSetItem } from '@/platform/storedItems'
import type { Scope } from './auth'
import { http, type Envelope } from './http'

interface Query {
  path: string
  params?: Record<string, string>
  /** The reply depends on how far the caller wants to see. */
  scoped?: true
}

const TOP10 = '/mobile/report/queryOptyTop10Report'
const REPORT = '/mobile/report/queryReport'

const QUERIES: Record<string, Query | undefined> = {
  myTop5: { path: TOP10, scoped: true },
  myTop10: { path: TOP10, scoped: true },
  accntType: { path: '/mobile/report/queryAccntTypeReport', scoped: true },
  OptyStage: { path: '/mobile/report/queryOptyStageReport', scoped: true },
  salesAmount: { path: REPORT, params: { type: 'salesAmount' } },
  salesAmountL: { path: REPORT, params: { type: 'salesAmount' } },
  appInfo: { path: REPORT, params: { type: 'appInfo' } },
  addressBook: { path: '/mobile/addressBook/queryAddressBookList' },
}

/** A reply on the phone, and the question that it answers. */
interface Kept {
  asked: string
  expires: number
  reply: Envelope
}

const FIFTEEN_MINUTES = 900_000
/** A phone's store that hangs must not hold up the server's answer. */
const PATIENCE = 500

const keyOf = (name: string): StorageKey => `PXA_RPT_${name}`
const questionOf = (security = '') => `${security}@${root.user.login}@${root.user.postn_id}`

/**
 * The server's reply to a named query: the one kept on the phone where there is one, and otherwise the
 * server's own. One that is out of date is shown all the same, and renewed for the next time.
 */
export function get<T>(name: string, security?: Scope): Promise<Envelope<T>> | undefined {
  const query = QUERIES[name]
  if (query) return answer(name, query, security) as Promise<Envelope<T>>
  showAlert('未定义该查询的参数!')
  return undefined
}

async function answer(name: string, query: Query, security?: Scope): Promise<Envelope> {
  const kept = await read(name)
  if (kept?.asked !== questionOf(security)) return download(name, query, security)
  const left = kept.expires - Date.now()
  // More than there was at the beginning: the clock has been put back.
  if (left < 0 || left > FIFTEEN_MINUTES) download(name, query, security).catch(() => console.info(`${name}: not renewed`))
  return kept.reply
}

async function download(name: string, { path, params, scoped }: Query, security?: Scope): Promise<Envelope> {
  const asked = questionOf(security)
  const reply = await http.get(path, { ...params, ...(scoped && { security }) })
  if (reply.success && reply.result != null) write(name, { asked, expires: Date.now() + FIFTEEN_MINUTES, reply })
  else clear(name)
  return reply
}

async function read(name: string): Promise<Kept | undefined> {
  const key = keyOf(name)
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE))
  const text = isPhone() ? await Promise.race([dbGetItem(key), late]) : getItem(key)
  try {
    return text ? (JSON.parse(text) as Kept) : undefined
  } catch {
    clear(name)
    return undefined
  }
}

function write(name: string, kept: Kept): void {
  const text = JSON.stringify(kept)
  if (isPhone()) void dbSetItem(keyOf(name), text)
  else setItem(keyOf(name), text)
}

/** Forgets the kept reply. */
function clear(name: string): void {
  if (isPhone()) void dbRemoveItem(keyOf(name))
  else removeItem(keyOf(name))
}
