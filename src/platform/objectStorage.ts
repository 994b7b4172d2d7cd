import { ROOT } from '@/app/config'

/**
 * Puts an object into the cloud storage. The address in the settings is that of a gateway which knows
 * the storage's keys: a key pair in the app would be everybody's. False when the object is not stored.
 * Nothing of the request is logged.
 */
export async function putObject(data: Blob, key: string, signal?: AbortSignal): Promise<boolean> {
  const gateway = ROOT.SETTINGS.objectStorage?.url
  if (!gateway) return false
  try {
    const reply = await fetch(gateway + key, {
      method: 'PUT',
      headers: { 'Content-Type': 'image/jpeg' },
      credentials: 'include',
      body: data,
      ...(signal && { signal }),
    })
    // Only the object's address says that it is there.
    return reply.ok && Boolean(((await reply.json()) as { url?: string }).url)
  } catch {
    return false
  }
}
