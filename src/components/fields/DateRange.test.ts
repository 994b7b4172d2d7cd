import { beforeEach, expect, test } from 'vitest'
import { createApp, h, nextTick, reactive } from 'vue'
import { dialogs } from '@/platform/dialogs'
import DateRange from './DateRange.vue'

beforeEach(() => void dialogs.splice(0))

test.each<[string, object, string, string, number]>([
  ['the same day is a range', { endDate: '2024-05-10' }, '2024-05-10', '2024-05-10', 0],
  ['an end before the start is emptied and told', { endDate: '2024-05-09' }, '2024-05-10', '', 1],
  ['a start after the end empties the end silently', { startDate: '2024-05-21' }, '2024-05-21', '', 0],
  ['clearing the start leaves the end', { startDate: '' }, '', '2024-05-20', 0],
])('%s', async (_case, change, start, end, notices) => {
  const range = reactive({ startDate: '2024-05-10', endDate: '2024-05-20' })
  createApp(() =>
    h(DateRange, {
      ...range,
      'onUpdate:startDate': (date) => (range.startDate = date ?? ''),
      'onUpdate:endDate': (date) => (range.endDate = date ?? ''),
    }),
  ).mount(document.createElement('div'))
  Object.assign(range, change)
  await nextTick()
  await nextTick()
  expect(range).toEqual({ startDate: start, endDate: end })
  expect(dialogs).toHaveLength(notices)
})
