/**
 * Puts an object into the cloud storage. The address is that of a gateway which knows the storage's keys:
 * a key pair in the app would be everybody's. False when the object is not stored.
 * Nothing of the request is logged.
 */
export async function putObject(address: string, data: Blob, signal?: AbortSignal): Promise<boolean> {
  try {
    const reply = await fetch(address, {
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
