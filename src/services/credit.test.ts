/*
 * Plays out two overlapping balance queries, then a refused one, with a mocked `post` whose
 * replies are handed out in call order.
 */
import { expect, test, vi } from 'vitest'
import { root } from '@/app/state'
import { getCreditBalance } from './credit'

const { post } = vi.hoisted(() => ({ post: vi.fn() }))
vi.mock('./http', () => ({ http: { post } }))

test('a late balance never replaces that of the address chosen after it', async () => {
  Object.assign(root, { user: {} })
  let answer = (_: object) => {}
  post.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const first = vi.fn()
  const late = getCreditBalance('A', first)
  // The single reply goes to B, since A's call has already taken the pending one; the refusal
  // stands for each call after that, here C's.
  post.mockResolvedValueOnce({ success: true, calcBalance: 2 }).mockResolvedValue({ success: false })
  await getCreditBalance('B')
  answer({ success: true, calcBalance: 1 })
  await late
  expect(root.acctCreditBalance.calcBalance).toBe(2)
  expect(first).not.toHaveBeenCalled()
  await getCreditBalance('C')
  expect(root.acctCreditBalance).toEqual({ accoutBalance: '', calcBalance: '', checkFlag: 'N' })
})
