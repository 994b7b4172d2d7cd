/*
 * Drives the list of shipping orders and the page of one order with prepared server answers. Each
 * test sets what the server replies, opens a screen, waits until its requests are settled, and
 * then compares messages, sent requests and screen state. The messages and requests pile up within
 * a test, so later checks look past the earlier ones.
 */
import { expect, test } from 'vitest'
import { takeLaunch } from '@/pickers/protocol'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import { arrivalItemController, type ArrivalItem } from './item.controller'
import { arrivalInfoController, type ArrivalList } from './list.controller'
import type { ShippingOrder } from './records'

const order = (id: string, arrivalStatus = 'Unconfirmed') => ({ id, arrivalStatus, shippingOrderCode: `FY${id}` }) as ShippingOrder

test('one order at a time is opened; addresses are known by the number of the back office', async () => {
  server.answers.queryByExamplePage = ok([order('1'), order('2')])
  const screen = open<ArrivalList>(arrivalInfoController)
  await settled()
  screen.goArrivalItem()
  const { list: { list }, query } = screen.arrivalPageInfo
  // Checking both rows in turn leaves only the last one selected, so order 2 is opened and not
  // order 1.
  for (const row of list) screen.checkArrivalStatus(row)
  screen.goArrivalItem()
  expect([said(), screen.arrivalInfoNavigator.pages.map(({ data }) => (data as ShippingOrder).id)]).toEqual([['请先选择发运单'], ['2']])

  const choose = async (address: object | null) => {
    const chosen = screen.selectShippingAddress(query)
    takeLaunch().answer(address)
    await chosen
    return [query.addressId, query.addressName]
  }
  // The filter takes the siebelId S1 and not the id A1; null empties both fields.
  expect([await choose({ id: 'A1', siebelId: 'S1', addressName: '中心仓' }), await choose(null)]).toEqual([['S1', '中心仓'], ['', '']])
})

test('nothing is confirmed before it was read', async () => {
  server.answers.queryByExamplePage = ok([order('1')])
  const list = open<ArrivalList>(arrivalInfoController)
  await settled()
  list.arrivalPageInfo.query.shippingOrderCode = 'typed, not asked for'
  const screen = open<ArrivalItem>(arrivalItemController, { pageData: order('1') }, list)
  await screen.submittedArrival()
  await settled()
  // The lines had no answer, so they are still undefined: the attempt to confirm ends before any
  // request, and the only message comes from the failed reading.
  expect([screen.canConfirm(), server.sentTo('arrivalConfirmationUpdate'), said()]).toEqual([false, [], ['操作异常']])

  server.answers.queryAll = ok([{ id: 'L1' }], { count: 1 })
  await screen.getItemList()
  server.answers.arrivalConfirmationUpdate = refused('已作废')
  await screen.submittedArrival()
  server.answers.arrivalConfirmationUpdate = ok()
  await screen.submittedArrival()
  expect(server.sentTo('arrivalConfirmationUpdate').at(-1)).toMatchObject({ id: '1', arrivalStatus: 'Unconfirmed', shippingOrderItemList: [{ id: 'L1' }] })
  // The list is asked for twice, on opening and after the confirmation that succeeded; the refused
  // one reloads nothing. The typed code is in neither request.
  expect([
    said().slice(1), server.sentTo('queryByExamplePage').map(({ shippingOrderCode }) => shippingOrderCode || ''),
  ]).toEqual([['请求失败已作废', '已确认到货'], ['', '']])
})

test('a confirmed order can only be read', async () => {
  server.answers.queryAll = ok([{ id: 'L1' }], { count: 1 })
  const screen = open<ArrivalItem>(arrivalItemController, { pageData: order('1', 'Confirmed') })
  await settled()
  expect([screen.canConfirm(), screen.count, said()]).toEqual([false, 1, ['该发运单已被确认！']])
})
