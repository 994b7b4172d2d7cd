import { phone } from './phone'

declare module './phone' {
  interface Phone {
    saveToAlbum(picture: Blob): Promise<void>
  }
}

/** Stores the picture behind the address among the phone's own; a browser stores it as a download. */
export async function saveToAlbum(address: string): Promise<void> {
  const reply = await fetch(address)
  if (!reply.ok) throw new Error(String(reply.status))
  const picture = await reply.blob()
  const save = phone().saveToAlbum
  if (save) return save(picture)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(picture)
  link.download = `${Date.now()}.jpg`
  link.click()
  // The download needs its address a little longer.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
