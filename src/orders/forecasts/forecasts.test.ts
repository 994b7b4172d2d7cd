import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { getNowDateShort, getNowDateShortn } from '@/app/helpers'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { directForecastNewController, type ForecastForm } from './form.controller'

const product = (id: string, pageSize = 20) => ({ id, prodName: id, transfer: 12, minUnit: 'Box', pageSize })
const savedLine = (prodId: string, maxUnitCount: number, minUnitCount: number, forecastStatus = 'New') => ({
  id: `F-${prodId}`, prodId, forecastStatus, forecastNumUnit: { maxUnitCount, minUnitCount, maxUnitName: 'Case', minUnitName: 'Box' },
})

async function openForm(products = ['A', 'B', 'C', 'D'].map((id) => product(id))) {
  Object.assign(server.answers, {
    queryForecastProdPage: ok(products),
    queryDirectProd: ok([savedLine('B', 1, 2), savedLine('C', 3, 0), savedLine('D', 5, 1, 'Generated')]),
    queryDirectForecastIndex: ok({ yesForecastNumMax: 2, yesForecastNumMin: 0, maxunit: 'Case', minunit: 'Box' }),
    batchInsert: ok(),
  })
  const form = open<ForecastForm>(directForecastNewController)
  await settled()
  const row = (id: string) => form.forecastProdPageInfo.list.find((one) => one.id === id)!
  const counts = () => form.forecastProdPageInfo.list.map(({ prodNum, prodSubNum }) => [prodNum, prodSubNum])
  return { form, row, counts }
}
const sent = () => (server.sentTo('batchInsert').at(-1) as unknown as Record<string, unknown>[] | undefined)?.map(
  ({ id, prodId, maxCount, minCount, forecastNum, dataOperationType }) => [prodId, id, maxCount, minCount, forecastNum, dataOperationType],
)

test('pieces fill cases, and each product is sent as new, changed, emptied or as it was', async () => {
  const { form, row, counts } = await openForm()
  expect(counts()).toEqual([['', ''], [1, 2], [3, 0], [5, 1]])
  Object.assign(row('A'), { prodNum: '1', prodSubNum: '14' })
  await form.selectRow(row('A'))
  expect(form.forecastProductInfo).toEqual([['昨日：', '2Case0Box'], ['周环比：', ''], ['周平均：', '']])
  await form.selectRow(row('B'))
  expect(counts()[0]).toEqual([2, 2])
  Object.assign(row('C'), { prodNum: '', prodSubNum: '' })
  await form.submit()
  expect(sent()).toEqual([
    ['A', '', 2, 2, '26', 'new'],
    ['B', 'F-B', 1, 2, '14', undefined],
    ['C', 'F-C', '', '', '0', 'update'],
    ['D', 'F-D', 5, 1, '61', undefined],
  ])
  expect(said()).toEqual(['提交成功'])
})

test('a further page leaves alone what was typed and emptied before', async () => {
  const { form, row, counts } = await openForm(['A', 'B'].map((id) => product(id, 2)))
  row('A').prodNum = '7'
  Object.assign(row('B'), { prodNum: '', prodSubNum: '' })
  server.answers.queryForecastProdPage = ok([product('C', 2)])
  form.searchMore()
  await settled()
  expect(counts()).toEqual([['7', ''], ['', ''], [3, 0]])
})

test('nothing is sent before it is known what was saved for the day', async () => {
  const { form, row } = await openForm()
  server.answers.queryDirectProd = refused('忙')
  form.forecastItem.deliveryDate = getNowDateShortn(1)
  await nextTick()
  await settled()
  row('B').prodNum = '4'
  await form.submit()
  expect([sent(), said()]).toEqual([undefined, ['获取失败：忙', '获取失败：忙']])
  server.answers.queryDirectProd = ok([savedLine('B', 1, 2)])
  await form.submit()
  expect(sent()).toEqual([['B', 'F-B', 4, 0, '48', 'update']])
})

test('a forecast needs a later day and some product', async () => {
  const { form } = await openForm()
  server.answers.queryDirectProd = ok([])
  for (const day of [getNowDateShort(), getNowDateShortn(-1), '', getNowDateShortn(2)]) {
    form.forecastItem.deliveryDate = day
    await nextTick()
    await settled()
    await form.submit()
  }
  expect(said()).toEqual(['送货日期必须大于预报日期', '送货日期必须大于预报日期', '请选择送货日期', '请添加产品'])
  expect(sent()).toBeUndefined()
})
