/** The phone's fingerprint prompt. Its error code tells why it was left. */
interface Prompt {
  isAvailable(yes: () => void, no: () => void): void
  verify(text: string, done: () => void, failed: (error: { code?: string }) => void): void
}

/**
 * Looked up at each call, so a prompt that appears after loading is found.
 */
const prompt = () => (globalThis as { fingerprint?: Prompt }).fingerprint

/**
 * Without a prompt the answer is false, so callers need no check of their own.
 */
export function hasFingerprint(): Promise<boolean> {
  const shown = prompt()
  if (!shown) return Promise.resolve(false)
  return new Promise((resolve) => shown.isAvailable(() => resolve(true), () => resolve(false)))
}

type FingerprintAnswer = 'verified' | 'userFallback' | 'failed' | 'unavailable'

/**
 * A failed prompt resolves too: the caller must look at the answer, as `userFallback` is told
 * apart and other codes become `failed`.
 */
export function askFingerprint(text: string): Promise<FingerprintAnswer> {
  const shown = prompt()
  if (!shown) return Promise.resolve('unavailable')
  return new Promise((resolve) => {
    shown.verify(
      text,
      () => resolve('verified'),
      ({ code }) => resolve(code === 'userFallback' ? 'userFallback' : 'failed'),
    )
  })
}
