import { expect, test, vi } from 'vitest'
import { ok, open, said, server } from '@/test.kit'
import { inventoryController, type InventoryRecord, type InventoryStep } from './inventory.controller'

const picked = vi.hoisted(() => ({ rows: [] as object[] }))
vi.mock('@/pickers/protocol', async (load) => ({ ...(await load<object>()), pick: async () => picked.rows }))

test('products are counted once, valued at whole pieces, and gone once they are saved', async () => {
  const inventoryDetail: InventoryRecord = { id: 'V1', acctNo: 'W1' }
  const screen = open<InventoryStep>((screen) => inventoryController(screen as never), { pageData: { inventoryDetail, visitDetailItem: {} } } as object)
  await screen.insertOrUpdateInventory()
  picked.rows = [{ id: 'a', qty: 1, promoPrice: 12.346 }, { id: 'b', qty: '2.7', promoPrice: 1 }, { id: 'c', promoPrice: 5 }]
  await screen.addProducts()
  picked.rows = [{ id: 'a', qty: 2, promoPrice: 12.346 }]
  await screen.addProducts()
  expect(screen.inventoryDetail.inventoryTotalAmount).toBe(26.7)
  screen.doRemoveItem('b')
  await screen.insertOrUpdateInventory()
  expect(screen.inventoryDetail.prodList).toHaveLength(2)
  server.answers.upsert = ok()
  await screen.insertOrUpdateInventory()
  expect(said()).toEqual(['请补充产品信息', '系统错误！', '保存成功!'])
  expect(server.sentTo('upsert')[1]).toMatchObject({ visitId: 'V1', accntNo: 'W1', prodList: [{ inventoryId: 'V1', prodId: 'a', qty: 2 }, { prodId: 'c' }] })
  expect(inventoryDetail).toMatchObject({ prodList: [], inventoryTotalAmount: 0 })
})
