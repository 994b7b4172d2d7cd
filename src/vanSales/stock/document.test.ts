import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { createStack } from '@/app/stack'
import { dialogs } from '@/platform/dialogs'
import { ok, open, refused, reply, said, server, settled } from '@/test.kit'
import { documentController, type DocumentScreen, type MoveName } from './document.controller'
import { EDITIONS } from '../editions'

const van = { id: 'V', carNumber: '苏A·1', warehouseName: '1号车销仓', acctId: 'D', acctName: '金穗' }
const stored = {
  id: 'S', storageType: 'CAR TAKE', storageStatus: 'Refer', acctId: 'D', carId: 'V', warehouseId: 'W', warehouseName: '中心仓',
  expTradingTime: '2026-12-25 08:00:00',
}
const line = { id: 'L', headId: 'S', prodId: 'P', bigUnit: 'Case', smallUnit: 'Box', bigTransfer: 12, smallTransfer: 1, bigNum: 1, smallNum: 2 }

function openDocument(edition: keyof typeof EDITIONS, move: MoveName, applyItem?: object) {
  const reloads: string[] = []
  const screen = open<DocumentScreen>((it) => documentController(it, move), {}, {
    applyItem, currentSelectCarInfo: van, vanEdition: EDITIONS[edition], carPinNavigator: createStack(), queryInventory: () => reloads.push('documents'),
  })
  return { screen, reloads }
}
const run = async (screen: DocumentScreen, text: string) => {
  await screen.actions().find((action) => action.text === text)!.run()
  await settled()
}

test('the administrator agrees to what was submitted, or refuses it with a reason; refused himself he sees it anew', async () => {
  // As the driver has sent it: a server may keep that it was new.
  const sent = { ...stored, dataOperationType: 'new' }
  server.answers = { ...server.answers, queryById: ok(sent), queryAll: ok([line]), invHeadAndItemUpsert: refused('库存不足'), updateBill: ok() }
  const { screen, reloads } = openDocument('administrator', 'take', sent)
  await settled()
  expect(screen.actions().map(({ text }) => text)).toEqual(['拒绝', '确认'])
  await run(screen, '确认')
  expect(server.sentTo('invHeadAndItemUpsert')[0]).toMatchObject({
    storageStatus: 'CONFIRM', reason: '', invTransferItem: [{ minNum: 14, adjustMinNum: 14, transferMinNum: 14 }],
  })
  expect([said(), server.sentTo('queryById').length, screen.stockHistoryItemPageInfo.storageStatus]).toEqual([['操作失败:库存不足'], 2, 'Refer'])
  await run(screen, '拒绝')
  reply('确定')
  await settled()
  expect([said().at(-1), server.sentTo('updateBill'), reloads]).toEqual(['请填写拒绝理由', [], []])
  await run(screen, '拒绝')
  dialogs.at(-1)!.input!.value = '数量不对'
  reply('确定')
  await settled()
  expect(server.sentTo('updateBill')).toMatchObject([{ storageStatus: 'REFUSE', reason: '数量不对' }])
})

test('a new return begins with all that is on the van; a lost save is sent again as the same document', async () => {
  const stock = (prodId: string, totalNum: number) => ({
    id: prodId, prodId, prodName: prodId, maxUnit: 'Case', minUnit: 'Box', maxTransferCount: 12, minTransferCount: 1, totalNum, maxUnitNum: 1,
    minUnitNum: 2,
  })
  server.answers = { ...server.answers, queryAll: ok([stock('P', 14), stock('Q', 0)]) }
  const { screen, reloads } = openDocument('driver', 'out')
  await settled()
  expect(screen.shownLines().map(({ prodId, bigNum, smallNum }) => [prodId, bigNum, smallNum])).toEqual([['P', 1, 2]])
  await run(screen, '提交')
  expect(said()).toEqual(['请选择仓库'])
  Object.assign(screen.stockHistoryItemPageInfo, { warehouseId: 'W', warehouseName: '中心仓' })
  await run(screen, '提交')
  expect([said().at(-1), screen.stockHistoryItemPageInfo.storageStatus]).toEqual(['系统错误！', 'New'])
  server.answers.insert = ok()
  await run(screen, '提交')
  const [first, second] = server.sentTo('insert')
  expect(second).toEqual(first)
  expect(second).toMatchObject({ storageStatus: 'Refer', outWarehouseId: 'V', inWarehouseId: 'W', invTransferItem: [{ minNum: 14 }] })
  expect(reloads).toEqual(['documents'])
})

test('another warehouse drops the goods of the first; a stored line that is taken off is sent as deleted', async () => {
  server.answers = { ...server.answers, queryById: ok({ ...stored, storageStatus: 'New' }), queryAll: ok([line, { ...line, id: 'M', prodId: 'Q' }]), updateBill: ok() }
  const fresh = openDocument('driver', 'take').screen
  Object.assign(fresh.stockHistoryItemPageInfo, { warehouseId: 'W', invTransferItem: [line] })
  await nextTick()
  expect(fresh.shownLines()).toEqual([])
  const { screen } = openDocument('driver', 'take', stored)
  await settled()
  screen.delete(screen.shownLines()[0]!)
  expect(screen.shownLines()).toHaveLength(1)
  await run(screen, '保存')
  expect(server.sentTo('updateBill')[0]!.invTransferItem).toMatchObject([{ id: 'L', dataOperationType: 'del' }, { id: 'M' }])
})
