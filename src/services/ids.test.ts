/*
 * Tests a pool of ids that is filled in two ways: ahead of need through the mocked `post`, or at
 * once through a stubbed `XMLHttpRequest`. `sent` counts the latter, so a test can tell which way
 * an id came.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const { showAlert, post } = vi.hoisted(() => ({ showAlert: vi.fn(), post: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', () => ({ http: { post }, apiUrl: (path: string) => path }))

/** The reply to the request that is made on the spot. */
let onTheSpot: string[] | undefined
let sent: number
class Request {
  responseText = ''
  open() {}
  send() {
    sent++
    if (!onTheSpot) throw new Error('no network')
    this.responseText = JSON.stringify({ success: true, result: onTheSpot })
  }
}

/** The module with empty pools. */
let pool: typeof import('./ids')
beforeEach(async () => {
  vi.resetAllMocks()
  // The pools live in the module, so a fresh import is what empties them.
  vi.resetModules()
  vi.stubGlobal('XMLHttpRequest', Request)
  onTheSpot = undefined
  sent = 0
  post.mockResolvedValue({ success: false })
  pool = await import('./ids')
})

/** Once the replies under way are in. */
const arrived = () => new Promise((resolve) => setTimeout(resolve))
const ids = (...result: string[]) => post.mockResolvedValueOnce({ success: true, result })

test('ids come in the order of the server, and the pool is refilled behind the screen', async () => {
  ids('1', '2', '3', '4', '5', '6')
  await pool.downloadMoreId()
  expect(pool.getId()).toBe('1')
  expect(post).toHaveBeenCalledTimes(1)
  // Queued before more ids are taken: by the third id the second request is out, and 7 and 8 line
  // up behind 4, 5 and 6.
  ids('7', '8')
  expect([pool.getId(), pool.getId()]).toEqual(['2', '3'])
  expect(post).toHaveBeenCalledTimes(2)
  await arrived()
  expect(['4', '5', '6', '7', '8'].map(() => pool.getId())).toEqual(['4', '5', '6', '7', '8'])
  expect(sent).toBe(0)
})

test('an empty pool is filled on the spot', () => {
  onTheSpot = ['a', 'b']
  expect([pool.getId(), pool.getId()]).toEqual(['a', 'b'])
  expect(sent).toBe(1)
})

test('without an id nothing goes on, the user knows, and the next try may succeed', async () => {
  ids('late')
  // The error class must come from the same import as `getId`, for a reset module brings a new
  // class.
  expect(() => pool.getId()).toThrow(pool.NoIdError)
  expect(showAlert).toHaveBeenCalledOnce()
  await arrived()
  // There is still no network on the spot, so this id came with the background reply.
  expect(pool.getId()).toBe('late')
})
