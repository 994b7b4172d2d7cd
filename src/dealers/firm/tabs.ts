import type { Line } from '@/components/rowLines'
import { dotLines } from '@/pickers/dotLines'
import { salesOrderLines, type Order } from '@/records/orders'
import type { Account, AccountFamily } from '@/services/account'
import { getlov } from '@/services/lov'

/** A tab that lists what belongs to a dealer or a KA customer. */
export interface DealerTab<Row extends object = object> {
  name: string
  iconValue: string
  /** The tab's own page, in the folder of its variant. */
  page: `${string}.list`
  path: string
  params(dealerId: string): object
  lines(row: Row): Line[]
  /** A word before the lines, as the row's sign. */
  sign?(row: Row): string
  /** The page of a row. */
  item?: DealerPage
}
export type DealerPage = `${'stock' | 'target' | 'order'}.item`

const tab = <Row extends object>(given: DealerTab<Row>): DealerTab => given as DealerTab

interface Address {
  province?: string
  city?: string
  district?: string
  addr?: string
  addrType?: string
  mainFlag?: string
}

const addresses = (path: string) =>
  tab<Address>({
    name: '地址信息', iconValue: 'map-pin', page: 'addr.list', path: `${path}/queryByExamplePage`, params: (acctId) => ({ acctId }),
    lines: (row) => [
      { text: [row.province, row.city, row.district].filter(Boolean).join('-'), end: [getlov(row.addrType, 'QZ_ADR_TYPE')] },
      { text: `${row.mainFlag === 'Y' ? '*' : ''}${row.addr ?? ''}`, name: true },
    ],
  })

const outlets = (server: AccountFamily, acctType: Account['acctType']) =>
  tab<Account>({
    name: '网点列表', iconValue: 'folder', page: 'dot.list', path: `${server}/queryAllAcctPage`, params: (acctParentId) => ({ acctType, acctParentId }),
    lines: (row) => dotLines(row),
  })

const visits = tab<{ visitType?: string; period?: string; ownerName?: string; status?: string }>({
  name: '拜访活动', iconValue: 'clock', page: 'activity.list', path: '/qz/visitRecords/queryByExamplePage', params: (dataDealer) => ({ dataDealer }),
  lines: (row) => [
    { text: row.period },
    { text: getlov(row.visitType, 'QZ_VIS_TYPE'), name: true },
    { text: row.ownerName, end: [getlov(row.status, 'QZ_VIS_STATUS')] },
  ],
  sign: ({ visitType }) => getlov(visitType, 'QZ_VIS_TYPE') ?? '',
})

/** A warehouse or van of the dealer. */
export interface Warehouse {
  id: string
  warehouseName?: string
  inventoryType?: string
}

const stock = tab<Warehouse>({
  name: '库存信息', iconValue: 'inbox', page: 'stock.list', path: '/qz/stock/queryByExamplePage', params: (acctId) => ({ acctId }),
  lines: (row) => [{ text: row.warehouseName, name: true }, { text: getlov(row.inventoryType, 'QZ_WH_TYPE') }],
  sign: ({ warehouseName = '' }) => warehouseName.charAt(0),
  item: 'stock.item',
})

/** What a dealer is to sell of a category in a month, or through how many outlets. */
export interface Target {
  period?: string
  targetType?: string
  brand?: string
  saleTargetNumber?: number | string
  saleAchievement?: number | string
  storeTargetNumber?: number | string
  storeAchievement?: number | string
  reachProportion?: string
  lastUpdated?: string
}

const targets = tab<Target>({
  name: '目标达成', iconValue: 'flag', page: 'target.list', path: '/qz/target/queryByExamplePage', params: (acctId) => ({ acctId }),
  lines: (row) => [{ text: getlov(row.targetType, 'QZ_TARGET_TYPE'), name: true, end: [row.reachProportion ?? ''] }, { text: row.period }],
  sign: ({ period = '' }) => period.slice(5),
  item: 'target.item',
})

const orders = tab<Order>({
  name: '订单管理', iconValue: 'cart', page: 'order.list', path: '/mobile/order/queryByExamplePage', params: (acctId) => ({ acctId }),
  // The outlet tells them apart: their numbers and statuses look alike.
  lines: (row) => [{ text: row.dotName, name: true }, ...salesOrderLines(row)],
  item: 'order.item',
})

/** In their order, behind the dealer's own facts. */
export const tabs = {
  dealer: [addresses('/qz/acctAddr'), outlets('/qz/accounts', 'Store'), visits, stock, targets, orders],
  ka: [addresses('/qz/kaAcctAddr'), outlets('/qz/kaAccounts', 'KAStore'), visits],
}
