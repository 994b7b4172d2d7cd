import type { FastifyInstance } from 'fastify'
import { refuse } from './envelope.ts'
import type { Row } from './store.ts'

/** What a signed-in user may send at once: a photo as a data address, or the orders of a day without a network. */
export const LARGE = 16 * 1024 * 1024
/** What anybody may send: the sign-in form. */
export const SMALL = 8 * 1024

/** What a table has under a name that was sent. Objects know some names by themselves. */
export const entry = <T>(table: Record<string, T>, name: unknown): T | undefined => (Object.hasOwn(table, String(name)) ? table[String(name)] : undefined)

/** Nothing was filled in. */
export const isBlank = (value: unknown): boolean => !String(value ?? '').trim()

export const malformed = (): never => refuse('请求格式不正确！')

const ID = /^id$|Id$|ID$|^parentid$/

/** A field that every object has by itself would mislead whoever reads the record. Ids are texts, also those of other records, however they were sent. */
function checkedField(name: string, value: unknown): unknown {
  if (name in Object.prototype) malformed()
  if (!ID.test(name) || value === null || typeof value === 'string') return value
  return typeof value === 'number' ? String(value) : malformed()
}

const parsers = {
  'application/json': (text: string): unknown => JSON.parse(text, checkedField),
  'application/x-www-form-urlencoded': (text: string): unknown =>
    Object.fromEntries([...new URLSearchParams(text)].map(([name, value]) => [name, checkedField(name, value)])),
}

/** The forms in which requests may bring something. */
export function addBodyParsers(app: FastifyInstance): void {
  app.removeAllContentTypeParsers()
  for (const [type, parse] of Object.entries(parsers)) {
    app.addContentTypeParser(type, { parseAs: 'string' }, async (_request: unknown, text: string) => {
      try {
        return parse(text)
      } catch {
        return malformed()
      }
    })
  }
  // Pictures, alone or in a form, are taken as they come.
  app.addContentTypeParser(/^(image|multipart)\//, { parseAs: 'buffer' }, async (_request: unknown, picture: Buffer) => picture)
}

const isRecord = (value: unknown): value is Row =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !Buffer.isBuffer(value)

/** What was sent as a record; nothing counts as an empty one. */
export const recordIn = (sent: unknown): Row => (isRecord(sent ?? {}) ? ((sent ?? {}) as Row) : malformed())

/** What was sent as a list of records; nothing counts as an empty one. */
export const recordsIn = (sent: unknown): Row[] => (Array.isArray(sent ?? []) ? ((sent ?? []) as unknown[]).map(recordIn) : malformed())
