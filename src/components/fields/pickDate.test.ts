import { beforeEach, expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { hidePopovers, popovers } from '@/platform/dialogs'
import { pickDate } from './pickDate'

vi.mock('./DateSheet.vue', () => ({ default: {} }))
beforeEach(hidePopovers)

test.each<[string, leave: (pop: () => void) => void, sheets: number]>([
  ['stays', () => undefined, 1],
  ['has gone back', (pop) => pop(), 0],
  ['has opened another module', hidePopovers, 0],
])('wheels that come late to a user who %s', async (_what, leave, sheets) => {
  const stack = createStack()
  stack.pushPath('form')
  const asking = pickDate({}, () => undefined)
  leave(stack.popPage)
  await asking
  expect(popovers).toHaveLength(sheets)
})
