import { getNowDateLong, reasonOf } from '@/app/helpers'
import { getItem, readJson, removeItem, setItem } from '@/platform/storage'

/** The local error log. Its entries are sent to the server from time to time. */
export const localLog: { log: string }[] = []

const KEY = 'PXA_ERROR_LOG_TEMP'
const SECRET_FIELD = /password|token|authorization|cookie|session|signature/i
/** The same in a text: an address, a form, headers, or a reply that broke off. What stands in quotes goes as a whole. */
const SECRET_TEXT =
  /((?:password|token|sessionid|signature)\\*"?\s*[=:]\s*)(?:(\\*")(?:(?!\2).)*|[^&;?\s"\\,}]+)|((?:authorization|cookie)\s*:)[^"\\\n]*/gi

/** Appends a message, without whatever would let somebody sign in. `indent` spreads a record over several lines. */
export function addLogToArray(message: unknown, indent?: number): void {
  const text = typeof message === 'object' ? JSON.stringify(message, withoutSecrets, indent) : String(message)
  localLog.push({ log: `${getNowDateLong()}:${text.replace(SECRET_TEXT, '$1$2$3')}` })
  storeLog()
}

/** Writes the list to storage; where it doesn't fit, it lives on in memory alone. */
export function storeLog(): void {
  if (!setItem(KEY, JSON.stringify(localLog))) removeItem(KEY)
}

export function restoreLog(): void {
  if (!getItem(KEY)) return
  const stored = readJson<({ log?: unknown } | null)[]>(KEY, Array.isArray) ?? []
  localLog.push(...stored.map((entry) => ({ log: String(entry?.log ?? '') })))
}

const withoutSecrets = (name: string, value: unknown) => (SECRET_FIELD.test(name) ? undefined : value)

/** Uncaught errors end up in the log; the browser reports them as ever. */
export function logUncaughtErrors(): void {
  addEventListener('error', (event: ErrorEvent) => {
    const parts: [string, unknown][] = [
      ['message:', event.message],
      ['script:', event.filename],
      ['line:', event.lineno],
      ['columnNumber:', event.colno],
    ]
    const said = parts.find(([, value]) => value)
    addLogToArray(said ? said.join('') : '')
  })
  addEventListener('unhandledrejection', (event) => {
    addLogToArray(`message:${reasonOf(event.reason)}`)
  })
}
