import { beforeEach, expect, test, vi } from 'vitest'

const { showAlert, post, get } = vi.hoisted(() => ({ showAlert: vi.fn(), post: vi.fn(), get: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', () => ({ http: { post, get }, apiUrl: (path: string) => path }))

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
let base: typeof import('./base')
beforeEach(async () => {
  vi.resetAllMocks()
  vi.resetModules()
  vi.stubGlobal('XMLHttpRequest', Request)
  onTheSpot = undefined
  sent = 0
  post.mockResolvedValue({ success: false })
  base = await import('./base')
})

/** Once the replies under way are in. */
const arrived = () => new Promise((resolve) => setTimeout(resolve))
const ids = (...result: string[]) => post.mockResolvedValueOnce({ success: true, result })

test('ids come in the order of the server, and the pool is refilled behind the screen', async () => {
  ids('1', '2', '3', '4', '5', '6')
  await base.downloadMoreId()
  expect(base.getId()).toBe('1')
  expect(post).toHaveBeenCalledTimes(1)
  ids('7', '8')
  expect([base.getId(), base.getId()]).toEqual(['2', '3'])
  expect(post).toHaveBeenCalledTimes(2)
  await arrived()
  expect(['4', '5', '6', '7', '8'].map(() => base.getId())).toEqual(['4', '5', '6', '7', '8'])
  expect(sent).toBe(0)
})

test('an empty pool is filled on the spot', () => {
  onTheSpot = ['a', 'b']
  expect([base.getId(), base.getId()]).toEqual(['a', 'b'])
  expect(sent).toBe(1)
})

test('without an id nothing goes on, the user knows, and the next try may succeed', async () => {
  ids('late')
  expect(() => base.getId()).toThrow(base.NoIdError)
  expect(showAlert).toHaveBeenCalledOnce()
  await arrived()
  expect(base.getId()).toBe('late')
})

test.each([
  [300_000, 0],
  [300_001, 1],
  [-300_001, 1],
])('a phone clock that is %d ms off', async (offset, warnings) => {
  vi.useFakeTimers({ now: new Date('2024-03-05T08:00:00Z') })
  get.mockResolvedValueOnce({ success: true, result: new Date(Date.now() + offset).toISOString() })
  await base.getServiceTime()
  const { ROOT } = await import('@/app/config')
  expect(ROOT.DATEMIDDLE).toBe(offset)
  expect(base.getSystemDate().getTime()).toBe(Date.now() + offset)
  expect(showAlert).toHaveBeenCalledTimes(warnings)
  for (const reply of [{ success: false }, { success: true, result: 'soon' }]) {
    get.mockResolvedValueOnce(reply)
    await base.getServiceTime()
  }
  expect(ROOT.DATEMIDDLE).toBe(offset)
  vi.useRealTimers()
})

test('a late balance never replaces that of the address chosen after it', async () => {
  const { root } = await import('@/app/state')
  Object.assign(root, { user: {} })
  let answer = (_: object) => {}
  post.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const first = vi.fn()
  const late = base.getCreditBalance('A', first)
  post.mockResolvedValueOnce({ success: true, calcBalance: 2 })
  await base.getCreditBalance('B')
  answer({ success: true, calcBalance: 1 })
  await late
  expect(root.acctCreditBalance.calcBalance).toBe(2)
  expect(first).not.toHaveBeenCalled()
  await base.getCreditBalance('C')
  expect(root.acctCreditBalance).toEqual({ accoutBalance: '', calcBalance: '', checkFlag: 'N' })
})

test('weeks of a month', () => {
  expect(base.getWeekDays(2024, 3, 1)).toEqual([3, 4, 5, 6, 7, 8, 9])
  expect([2, 3, 31].map((day) => base.getMonthWeek(2024, 3, day))).toEqual([1, 2, 6])
})
