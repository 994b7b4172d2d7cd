import { expect, onTestFinished, test } from 'vitest'
import { createApp, h, type Component } from 'vue'
import { BACK } from '@/components/keys'
import { cny } from '@/filters'
import { ok, refused, said, server } from '@/test.kit'
import RecordView from './RecordView.vue'
import { fetchRecord, viewRows } from './view'

interface Bill { id: string; no?: string; sum?: number; note?: string }
const ROWS = viewRows<Bill>([
  ['编号:', 'no'],
  { title: '金额', fold: 'open' },
  ['合计:', 'sum', { as: cny, starred: true }],
  ['备注:', 'note', { when: ({ note }) => Boolean(note) }],
])

function view() {
  let steps = 0
  const place = document.createElement('div')
  const load = () => fetchRecord<Bill>('/mobile/bill/queryById', { id: 'B1' }, '查询出错')
  const app = createApp(() => h(RecordView as Component, { title: '账单', rows: ROWS, load })).provide(BACK, () => steps++)
  app.mount(place)
  onTestFinished(() => app.unmount())
  return { text: () => place.querySelector('main')!.textContent.replace(/\s/g, ''), steps: () => steps }
}

test('shows what it has fetched', async () => {
  server.answers.queryById = ok({ id: 'B1', no: 'NO-1', sum: 1200 })
  const { text, steps } = view()
  await expect.poll(text).toBe('编号:NO-1金额合计:￥1,200.00')
  expect([server.sentTo('queryById'), steps()]).toEqual([[{ id: 'B1' }], 0])
})

test.each([['refused', refused()], ['missing', ok()], ['unanswered', undefined]])('goes back from a record that is %s, and says so', async (_, answer) => {
  server.answers.queryById = answer
  const { steps } = view()
  await expect.poll(steps).toBe(1)
  expect(said()).toEqual(['查询出错'])
})
