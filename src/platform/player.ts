import { isWebAddress } from './browser'

/** Something that is being played. */
export interface Playing {
  stop(): void
  /** Also when it was stopped or has failed. */
  ended: Promise<void>
}

/** Fetches a sound and plays it. Rejects where it can't be had. */
export async function play(address: string): Promise<Playing> {
  if (!isWebAddress(address)) throw new Error('no web address')
  const reply = await fetch(address, { credentials: 'include' })
  if (!reply.ok) throw new Error(String(reply.status))
  // Played from the phone: it travels once.
  const source = URL.createObjectURL(await reply.blob())
  const player = new Audio(source)
  const ended = new Promise<void>((resolve) => {
    for (const event of ['ended', 'error', 'pause']) player.addEventListener(event, () => resolve())
  })
  void ended.then(() => URL.revokeObjectURL(source))
  await player.play()
  return { stop: () => player.pause(), ended }
}
