import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { emit } from '@/app/events'
import ListFooter from './ListFooter.vue'

vi.mock('@/services/clock', () => ({ measureClock: vi.fn(async () => true) }))

test('rows stay ticked when their list is loaded anew, and only then', async () => {
  const rows = (...ids: string[]) => ids.map((id) => ({ id, selectedFlag: false }))
  const list = shallowReactive({ list: rows('A', 'B'), isLoadingFlag: false, endMessage: '', hasFailed: false })
  const shows = async (fresh: typeof list.list) => {
    list.list = fresh
    await nextTick()
    return fresh.filter(({ selectedFlag }) => selectedFlag).map(({ id }) => id)
  }
  const app = createApp({ render: () => h(ListFooter, { list, onReload: () => (list.list = []) }) })
  app.mount(document.createElement('div'))
  const loadAnew = async () => {
    list.list[0]!.selectedFlag = true
    emit('outdated')
    emit('answered')
    await nextTick()
  }

  await loadAnew()
  expect(await shows(rows('A', 'B'))).toEqual(['A'])
  await loadAnew()
  // No row came; then another tab is opened.
  await shows([])
  expect(await shows(rows('A', 'B'))).toEqual([])
  app.unmount()
})
