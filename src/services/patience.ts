/** Runs what may hang for ever; after the time its signal ends it. */
export async function within<T>(milliseconds: number, run: (giveUp: AbortSignal) => Promise<T>): Promise<T> {
  const patience = new AbortController()
  const timer = setTimeout(() => patience.abort(), milliseconds)
  try {
    return await run(patience.signal)
  } finally {
    clearTimeout(timer)
  }
}
