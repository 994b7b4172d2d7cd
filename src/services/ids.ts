import { showAlert } from '@/app/alert'
import { apiUrl, http, type Envelope } from './http'

const ID_PATH = '/mobile/image/getId'
const gId: string[] = []
const pId: string[] = []

/** Ids of earlier batches come out first. */
export async function downloadMoreId(): Promise<void> {
  await refill(gId, ID_PATH)
}

export async function downloadMoreProdCode(): Promise<void> {
  await refill(pId, '/mobile/image/getProdCode')
}

const filling = new Set<string>()

async function refill(pool: string[], path: string): Promise<void> {
  if (filling.has(path)) return
  filling.add(path)
  try {
    const reply = await http.post<string[]>(path, {})
    if (reply.success && reply.result) pool.push(...reply.result)
  } catch {
    // The next call for an id asks again.
  } finally {
    filling.delete(path)
  }
}

/** Thrown where no id can be had, so that the record which needs it is not saved without one. */
export class NoIdError extends Error {}

/**
 * The next id for a record made on the phone. It never waits while the pool lasts; an empty pool is
 * filled on the spot, with the screen held.
 */
export function getId(): string {
  if (gId.length === 0) fetchIdsNow()
  const id = gId.shift()
  // This way an expired session is renewed too, which the request on the spot can't do.
  if (gId.length < 5) void downloadMoreId()
  if (id === undefined) {
    showAlert('暂时取不到新记录的编号，请检查网络后重试！')
    throw new NoIdError('no id')
  }
  return id
}

function fetchIdsNow(): void {
  try {
    const request = new XMLHttpRequest()
    request.open('POST', apiUrl(ID_PATH), false)
    request.withCredentials = true
    request.send()
    const reply = JSON.parse(request.responseText) as Envelope<string[]>
    if (reply.success && reply.result) gId.push(...reply.result)
  } catch {
    console.info('get error')
  }
}

/** The next code for a product made on the phone. No screen makes any yet; the pool is filled all the same. */
export function getProdCode(): string | undefined {
  void downloadMoreProdCode()
  return pId.shift()
}
