/*
 * Checks that going back follows the order of pushes across stacks, and that a disposed screen
 * leaves no pages behind.
 */
import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { createStack, popLatestPage } from './stack'

test('going back takes away the latest page of any stack, in the way its screen wants', () => {
  const [list, home] = [createStack(), createStack()]
  list.pushPath('item')
  home.pushPath('photo')
  list.pushPath('edit')
  const asked: string[] = []
  list.pages[1]!.back = () => asked.push('还没有保存')

  expect(popLatestPage()).toBe(true)
  expect([asked.length, list.pages.length]).toEqual([1, 2])
  // The page's own back left it in place. popPage skips that handler, and home's photo is then the
  // latest.
  list.popPage()
  popLatestPage()
  expect([list.pages.length, home.pages.length]).toEqual([1, 0])
  popLatestPage()
  expect(popLatestPage()).toBe(false)
})

// The false at the end needs the first test to have emptied its stacks, as they share one history.
test('pages of a screen that is gone are not in the way, and late replies open none there', () => {
  const screen = effectScope()
  const stack = screen.run(createStack)!
  stack.pushPath('item')
  screen.stop()
  stack.pushPath('late')
  expect(popLatestPage()).toBe(false)
})
