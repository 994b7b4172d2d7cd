import { createApp, defineComponent, h } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { emit, on } from './events'
import { later, root, useScreen, type Shared } from './state'

declare module './state' {
  interface Shared {
    testCount: number
  }
}

/** What a visit's page reads from the screen that opened it. */
interface Opener {
  outlet: { acctName: string }
}

interface Visit {
  remark: string
}

afterEach(() => vi.useRealTimers())

/** A screen in a screen, as a page on a page stack is. */
function openTwo(list: (screen: Opener) => void, visit: (screen: Visit & Opener & Shared) => void) {
  const screens: { list?: Opener; visit?: Visit & Opener & Shared } = {}
  const Page = defineComponent({ setup: () => ((screens.visit = useScreen(visit)), () => null) })
  const app = createApp({ setup: () => ((screens.list = useScreen(list)), () => h(Page)) })
  app.mount(document.createElement('div'))
  return { list: screens.list!, visit: screens.visit!, leave: () => app.unmount() }
}

test('a page reads what lies below it, edits the same records and keeps its own fields to itself', () => {
  root.testCount = 3
  const first = { acctName: '城西店' }
  const { list, visit } = openTwo((screen) => (screen.outlet = first), (screen) => (screen.remark = `第${screen.testCount}次`))
  expect(visit.remark).toBe('第3次')

  visit.outlet.acctName = '城东店'
  expect(list.outlet.acctName).toBe('城东店')
  visit.outlet = { acctName: '新店' }
  visit.testCount = 4
  expect(list).not.toHaveProperty('remark')
  expect([list.outlet.acctName, root.testCount]).toEqual(['城东店', 3])
})

test('listeners and timers end with their screen, and a failing one does not keep news from the others', () => {
  vi.useFakeTimers()
  vi.stubGlobal('reportError', vi.fn())
  const heard: string[] = []
  const { leave } = openTwo(
    () => on('runsearch', () => { throw new Error('broken screen') }),
    () => {
      on('runsearch', ({ searchText }) => heard.push(searchText))
      later(() => heard.push('later'), 100)
    },
  )
  emit('runsearch', { model: 'dotList', searchText: '城西' })
  expect(reportError).toHaveBeenCalledOnce()
  leave()
  emit('runsearch', { model: 'dotList', searchText: '城东' })
  vi.advanceTimersByTime(200)
  expect(heard).toEqual(['城西'])
})

test('a wrong payload and a misspelt field do not compile', () => {
  const compiled = () => {
    // @ts-expect-error the search text is missing
    emit('runsearch', { model: 'dotList' })
    // @ts-expect-error no such event
    on('runSearch', () => undefined)
    // @ts-expect-error no such shared field
    root.testCuont = 1
    // @ts-expect-error the opener of this page promises no such field
    openTwo(() => undefined, (screen) => screen.dotItem)
  }
  expect(compiled).toBeTypeOf('function')
})
