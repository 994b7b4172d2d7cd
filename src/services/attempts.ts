import { toRaw } from 'vue'
import { emit } from '@/app/events'
import { topPage, whenLeft } from '@/app/stack'
import type { ServerAction } from './action'
import { apiUrl, type Envelope } from './http'

// On a bad line the server stores a record and its answer gets lost; the user corrects something and taps again. All tries
// of one attempt carry the same key, so that the server stores it once, with its latest content.

interface Attempt {
  key: string
  tries: number
  /** A try got no answer: what it asked for may have been stored. */
  isUnsure?: boolean
}

/**
 * Those that the server has not accepted yet, by what makes two tries the same attempt: the action and what it is about, and
 * the page, unless that is a row: it may be shown on several.
 */
const attempts = new Map<string, Attempt>()

/** The side menu leads to another page: what is done there is something new. */
export const forgetAttempts = (): void => attempts.clear()

const numbers = new WeakMap<object, number>()
let counted = 0

/** A name for what an action is about. A row that was loaded anew is another one: by then the user has seen what came of the first. */
export function nameOf(about: unknown): string {
  if (typeof about !== 'object' || !about) return String(about ?? '')
  const row = toRaw(about)
  if (!numbers.has(row)) numbers.set(row, ++counted)
  return `#${numbers.get(row)}`
}

/** Only the app's own server knows the key. Another one would have to allow the header. */
const isOwn = (path: string) => new URL(apiUrl(path), location.href).origin === location.origin

/** Begins a try of an action. Its request carries the headers, and `ended` hears of the answer, if there was one. */
export function beginTry({ path, about, body }: ServerAction): { headers?: Record<string, string>; ended(reply?: Envelope): void } {
  const page = topPage.value
  const name = [typeof about === 'object' ? '' : page?.key, path, nameOf(about ?? (body as { id?: string }).id)].join(' ')
  const attempt = attempts.get(name) ?? { key: crypto.getRandomValues(new Uint32Array(4)).join('-'), tries: 0 }
  attempts.set(name, attempt)
  attempt.tries++

  return {
    ...(isOwn(path) && { headers: { 'x-attempt': `${attempt.key}/${attempt.tries}` } }),
    ended(reply) {
      if (reply?.success) return void attempts.delete(name)
      // A refusal leaves what an earlier try may have stored.
      if (attempt.isUnsure) return
      if (reply) attempts.delete(name)
      else attempt.isUnsure = true
      // Refused it was mostly because somebody else had been there before; unanswered, unless a later try was accepted, it may be stored.
      if (page) whenLeft(page.stack, () => (reply || attempts.delete(name)) && emit('outdated'), page)
    },
  }
}
