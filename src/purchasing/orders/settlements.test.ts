import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStack } from '@/app/stack'
import { ok, open, said, server, settled } from '@/test.kit'
import type { Settlement } from './records'
import { dmsCostListController, type Settlements } from './settlements.controller'

const rows = [{ id: 'S1', orderType: '2', payAmount: 5 }, { id: 'S2', orderType: '2', payAmount: 7 }, { id: 'S3', orderType: '3', payAmount: 9 }] as Settlement[]
let screen: Settlements
beforeEach(async () => {
  server.answers.queryByExamplePage = ok(rows)
  screen = open<Settlements>(dmsCostListController, { security: 'my', dmsCostListNavigator: createStack() })
  await settled()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
})
afterEach(() => void vi.useRealTimers())

async function order(...ids: string[]) {
  for (const row of screen.settlements.list.list) row.selectedFlag = ids.includes(row.id)
  vi.advanceTimersByTime(500)
  screen.gotoNewCostOrder()
  for (let turn = 0; turn < 20; turn++) await Promise.resolve()
  return screen.dmsCostListNavigator.pages.map(({ path }) => path)
}

test('only settlements of one type and one range of products are ordered for together', async () => {
  server.answers.checkProd = ok(null, { checkFlag: false })
  await order()
  await order('S1', 'S3')
  expect(server.sentTo('checkProd')).toEqual([])
  await order('S1', 'S2')
  expect(said()).toEqual(['请选择费用小结', '不同费用项目的线下费用不可以一起新建订单!', '选中小结的产品限制不一致，请重新选择小结！'])
  server.answers.checkProd = ok(null, { checkFlag: true })
  expect(await order('S1', 'S2')).toEqual(['html/DMS/purchaseOrder/purchase.order.new'])
  expect([screen.purchaseOrderItem, screen.selectedCostList.map(({ id }) => id)]).toEqual([{}, ['S1', 'S2']])
})

test('quick taps open one page, whichever button they hit', () => {
  screen.queryOrderList(rows[0]!)
  screen.queryProductList(rows[0]!)
  vi.advanceTimersByTime(499)
  screen.queryOrderList(rows[1]!)
  expect(screen.dmsCostListNavigator.pages).toHaveLength(1)
  vi.advanceTimersByTime(1)
  screen.queryProductList(rows[1]!)
  expect(screen.dmsCostListNavigator.pages).toHaveLength(2)
})
