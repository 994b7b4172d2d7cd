import { afterEach, beforeEach } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { ROOT } from '@/app/config'
import { localLog } from '@/app/log'
import { layer, root } from '@/app/state'
import { dialogs } from '@/platform/dialogs'
import { setItem } from '@/platform/storage'
import type { User } from '@/services/auth'
import { HttpFailure, installSend, type HttpRequest } from '@/services/http'
import { downloadMoreId } from '@/services/ids'

/**
 * For tests of controllers: a server that answers what the test says, a user, and screens without pages.
 *
 *     server.answers.queryById = ok({ id: 'A1' })
 *     const screen = open(dotController, { currentMenu: … })
 *     await settled()
 *     expect([server.sentTo('queryById'), said()]).toEqual([[{ id: 'A1' }], []])
 */
type Answer = { success: boolean; message?: string; result?: unknown } & Record<string, unknown>
type Sent = Record<string, unknown>

export const ok = (result: unknown = null, more = {}): Answer => ({ success: true, result, ...more })
export const refused = (message = '服务器拒绝'): Answer => ({ success: false, message })

let ids = 0
const STANDARD = {
  getId: () => ok(Array.from({ length: 50 }, () => `ID-${++ids}`)),
  getServiceTime: () => ok(new Date().toISOString()),
}

export const server = {
  /** By the end of the path. A path without one gets no answer. */
  answers: {} as Record<string, Answer | ((sent: Sent) => Answer | Promise<Answer>) | undefined>,
  /** Requests in their order: the end of the path, and the parameters or the body. */
  sent: [] as [path: string, sent: Sent][],
  /** Their whole addresses. */
  urls: [] as string[],
  sentTo: (name: string): Sent[] => server.sent.filter(([path]) => path === name).map(([, sent]) => sent),
}

async function send(request: HttpRequest) {
  const name = request.url.split('/').at(-1)!
  const sent = structuredClone(JSON.parse(JSON.stringify(request.body ?? request.params ?? {}))) as Sent
  if (!(name in STANDARD)) {
    server.sent.push([name, sent])
    server.urls.push(request.url)
  }
  const answer = server.answers[name]
  if (!answer) throw new HttpFailure(request)
  return { status: 200, data: structuredClone(typeof answer === 'function' ? await answer(sent) : answer) }
}

/** What the user was told, in order. */
export const said = (): string[] =>
  localLog.flatMap(({ log }) => /弹出消息：([^]*)/.exec(log)?.[1] ?? [])

/** The questions that wait for the user; `reply` answers the latest with one of its buttons. */
export const asked = (): string[] => dialogs.map(({ message }) => message)
export const reply = (button: string): void => {
  const dialog = dialogs.at(-1)!
  dialog.close(dialog.buttons.indexOf(button))
}

/** Where the phone is; nowhere without a place. */
export const locate = (place?: { lng: number; lat: number }): void => {
  ROOT.SETTINGS = place ? { testPosition: place } : {}
}

let scopes: EffectScope[] = []

/** Opens a screen over another one, or over the shared state; `given` is there before its controller runs. */
export function open<S extends object>(controller: (screen: S) => unknown, given: Partial<S> = {}, above: object = root): S & { close(): void } {
  const scope = effectScope(true)
  scopes.push(scope)
  const screen = Object.assign(layer<S & { close(): void }>(above), given, { close: () => scope.stop() })
  scope.run(() => controller(screen))
  return screen
}

/** Until all replies have been dealt with. */
export const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(async () => {
  installSend(send)
  Object.assign(server, { answers: { ...STANDARD }, sent: [], urls: [] })
  Object.assign(ROOT, { CLIENT_TYPE: 'android', DATEMIDDLE: 0, __ONLINE__: true })
  root.user = { id: 'U1', login: 'ZHANGWEI', name: '张伟', postn_id: 'P1', org_id: 'O1', appId: 'qz', list: [] } as unknown as User
  setItem('Quor_User_json_string', JSON.stringify(root.user))
  locate()
  localLog.length = dialogs.length = 0
  await downloadMoreId()
})
afterEach(() => {
  scopes.forEach((scope) => scope.stop())
  scopes = []
})
