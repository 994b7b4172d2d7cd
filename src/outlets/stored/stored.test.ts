/*
 * Follows one stock tab of a stored KA store through the detail controller: a successful read, a
 * tap on a row, and a read that fails.
 */
import { expect, test, vi } from 'vitest'
import { open, said, settled } from '@/test.kit'
import type { AccountDetail } from '../details/detail.controller'
import type { ListTab } from '../details/tabs'
import { storedAccounts } from './accounts'
import { storedDetailController } from './detail.controller'

/**
 * Vitest moves vi.mock above the imports, so the object its factory returns is created by
 * vi.hoisted, which moves along.
 */
const phone = vi.hoisted(() => ({ querykaStockData: vi.fn<(filter: object) => Promise<object[]>>() }))
vi.mock('@/offline/queries', () => phone)

test('a tab shows each product once, a tap all that there is of it, and a failure takes nothing for certain', async () => {
  const screen = open<AccountDetail>((screen) => storedDetailController(screen, 'storedKaStore'), { dotItem: { id: 'KS-1', acctCode: 'K1' } } as object)
  const stock: ListTab = storedAccounts.storedKaStore.tabs.find(({ name }) => name === '库存信息')!
  const row = (prodCode: string, minimumUnitNum: string) => ({ id: prodCode + minimumUnitNum, prodId: `P${prodCode}`, prodCode, minimumUnitNum })
  // Product A comes twice. The list is to show A with 1 and B with 2, while a tap on A hands over
  // its rows with 1 and 3.
  const rows = [row('A', '1'), row('B', '2'), row('A', '3')]
  phone.querykaStockData.mockResolvedValue(rows)
  screen.queryTab(stock)
  await settled()
  expect(phone.querykaStockData).toHaveBeenCalledWith({ acctId: 'KS-1' })
  expect([screen.stockPageInfo.list, screen.stockPageInfo.endMessage]).toEqual([rows.slice(0, 2), '2条 ,加载完毕'])
  screen.goItemPage(stock.item!, rows[0]!)
  expect(screen.currentItemNavigator.pages).toMatchObject([{ path: 'html/kaStoreOffLine/stock.item', data: { rows: [rows[0], rows[2]] } }])

  // The tab already shows two rows when this read fails; it must end up empty and marked as failed
  // rather than keep them.
  phone.querykaStockData.mockRejectedValue(new Error('Transaction ERROR: locked'))
  screen.queryTab(stock)
  await settled()
  expect([said(), screen.stockPageInfo.list, screen.stockPageInfo.hasFailed]).toEqual([['Transaction ERROR: locked'], [], true])
})
