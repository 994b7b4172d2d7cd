import { closeKeypad } from '@/components/Keypad'
import { prepare, takeRows, type PickOpener, type PickRow } from '@/goods/keypadPick'
import { inOrder } from '@/goods/shortNames'
import type { PriceLine } from '@/offline/queries'
import { pageInfo, queryStored, type PageInfo } from '@/services/page'
import type { OfflineDirectOrder } from './direct'
import { store } from './kinds'

export interface OfflineGoods extends PickOpener<OfflineDirectOrder> {
  orderProdPageInfo: PageInfo<PickRow>
  initProdData(): void
  saveProd(): void
}

/** Gifts cost what the store's own price list says, where it has them. */
async function priceGifts(order: OfflineDirectOrder): Promise<PriceLine[]> {
  const phone = await store()
  const pool = await phone.queryPriceListItemData2()
  const listed = pool.length ? await phone.queryPriceListItemData(order).catch(() => []) : []
  // The first price of a product counts.
  const prices = new Map(listed.reverse().map(({ prodId, price }) => [prodId, price]))
  return pool.map((gift) => ({ ...gift, price: prices.get(gift.prodId) ?? gift.price }))
}

const SOURCES = {
  goods: async (order: OfflineDirectOrder): Promise<PriceLine[]> => (await store()).queryPriceListItemData(order),
  gifts: priceGifts,
}
export type Source = keyof typeof SOURCES

const KIND = {
  read: ({ prodSubUnit }: PriceLine) => ({ minUnit: prodSubUnit }),
  fresh: ({ id, tempId }: OfflineDirectOrder, at: number) => ({
    id: '', tempId: `${Date.now()}${at}`, headId: id, tempHeadId: tempId, dataOperationType: 'new',
  }),
}

/** The goods that the phone knows the store's prices of. What gets a count is saved with the order at once. */
export function offlineGoodsController(screen: OfflineGoods, source: Source): void {
  const order = screen.orderItem
  closeKeypad()
  screen.orderProdPageInfo = pageInfo('')
  screen.initProdData = () => void queryStored(screen.orderProdPageInfo, async () => {
    const rows = await SOURCES[source](order)
    prepare(rows, KIND, order.orderItemList)
    return inOrder(rows as unknown as PickRow[])
  })
  screen.saveProd = () => {
    if (!takeRows(screen.orderProdPageInfo.list, order, KIND)) return
    screen.currentNextNavigator.popPage()
    screen.saveOrder('New')
  }
  screen.initProdData()
}
