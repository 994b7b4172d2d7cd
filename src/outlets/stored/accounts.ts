/*
 * Describes as plain data what the detail of a stored account consists of: the facts of its form,
 * and its tabs with the layout of their rows. A tab names its query by key instead of calling it,
 * so the module of queries is needed here as a type only and can be loaded when a tab is read. The
 * stored detail controller runs that query with the account's id and puts the rows into the screen
 * field named by list. Some row layouts are borrowed from '../details/tabs', the others are
 * written out here.
 */
import { timeText } from '@/app/helpers'
import type { Line } from '@/components/rowLines'
import type { Rows } from '@/forms/row'
import { shortName } from '@/goods/lines'
import { statusText, type Order } from '@/records/orders'
import { getlov } from '@/services/lov'
import type { Outlet } from '../details/account'
import { batches, orders, stock, type ListName, type ListTab } from '../details/tabs'
import { noted, type Noted } from '../collected/lines'

// Outlets and KA stores as the phone keeps them for work without a network: to be looked at only.

type Queries = typeof import('@/offline/queries')

/** A tab whose rows are on the phone. */
export interface StoredTab extends ListTab {
  /**
   * Keeps the names of those queries that accept a filter of just acctId and resolve to an array
   * of objects. The mapped type turns the others into never, which drops out of the union, so an
   * unsuitable or misspelt name does not compile.
   */
  query: { [Q in keyof Queries]: Queries[Q] extends (filter: { acctId: string }) => Promise<object[]> ? Q : never }[keyof Queries]
  /** The field that tells products apart, where the list shows each once. */
  product?: 'prodCode' | 'prodId'
}

interface StoredAccount {
  /** Where the pages of its tabs are, and the page of its facts. */
  folder: string
  /**
   * Path of the facts page, which the detail controller puts before the tabs as the first one.
   */
  form: string
  facts: Rows<Outlet>
  tabs: StoredTab[]
}

/**
 * The fields declared here are optional, so a layout has to cope without them, as the stock line
 * does by showing 0.
 */
interface Stored extends Noted {
  prodCode?: string
  prodName?: string
  abbreviation?: string
  recordNameName?: string
  created?: string
  minimumUnitNum?: string
}

/**
 * The path stays empty because the rows come from query and not from the server. Typing the row as
 * never lets layouts with different row types be passed; the cast then drops that type, so the
 * compiler does not check that the rows of query fit lines.
 */
const tab = (
  name: string, iconValue: string, page: string, list: ListName, lines: (row: never) => Line[], more: Pick<StoredTab, 'query' | 'product' | 'item'>
): StoredTab => ({
  name, iconValue, page, list, path: '', lines: lines as ListTab['lines'], ...more,
})

/**
 * An argument for batches, from whose result just the lines are used below. The page of a stored
 * row comes from the tab's own item, not from this folder.
 */
const outlet = { folder: 'html/dot', place: 'outlet' } as const
const kaStore = { folder: 'html/kaStore', place: 'kaStore' } as const
const named = (row: Stored): Line => ({ text: shortName(row), name: true })

/**
 * Spread in after the codes and names that differ between outlets and KA stores. The condition on
 * visitedCount hides it for KA stores, whose acctType is not 'Store'.
 */
const shared: Rows<Outlet> = [
  { kind: 'show', name: 'priceListName', label: '适用价目表' },
  { kind: 'show', name: 'accessType', label: '通路类型', lovType: 'QZ_ACC_TYPE' },
  { kind: 'show', name: 'terminalType', label: '终端类型', lovType: 'QZ_ACC_CHANNELE' },
  { kind: 'show', name: 'dotGrade', label: '网点等级', lovType: 'QZ_ACC_LEVEL' },
  { kind: 'show', name: 'visitedCount', label: '网点拜访次数', visible: ({ acctType }) => acctType === 'Store' },
  { title: '联系人信息' },
  { kind: 'show', name: 'fstContactName', label: '联系人姓名' },
  { kind: 'show', name: 'fstContactPhone', label: '联系人电话' },
  { title: '地址信息' },
  { kind: 'show', name: 'province', label: '省/直辖市' },
  { kind: 'show', name: 'city', label: '地级市' },
  { kind: 'show', name: 'district', label: '区/县' },
  { kind: 'show', name: 'address', label: '详细地址' },
  { kind: 'show', name: 'asnesFlag', label: '是否为尼尔森数据', lovType: 'S_IF' },
  { kind: 'show', name: 'acctStatus', label: '状态', lovType: 'QZ_ACC_COOPERATION' },
]

/**
 * Using satisfies checks the entries but keeps their literal keys, from which StoredName is
 * derived. Where a tab sets product, its list shows the first row of each product. The controller
 * remembers the full rows under item, so two tabs of one account that shared an item would
 * overwrite each other's rows.
 */
export const storedAccounts = {
  storedOutlet: {
    folder: 'html/dotOffLine',
    form: 'html/dotOffLine/dot.item',
    facts: [
      { kind: 'show', name: 'acctCode', label: '网点编码' },
      { kind: 'show', name: 'acctName', label: '网点名称' },
      { kind: 'show', name: 'acctParentCode', label: '经销商编码' },
      { kind: 'show', name: 'acctParentName', label: '经销商名称' },
      ...shared,
    ],
    tabs: [
      tab('批次管理', 'calendar', 'batch.list', 'batchPageInfo', batches(outlet).lines, {
        query: 'queryBatchData', product: 'prodCode', item: 'html/dotOffLine/batch.item',
      }),
      tab('订单信息', 'cart', 'order.list', 'orderPageInfo', orders('html/dot').lines, { query: 'querySaleOrderData', item: 'html/dotOffLine/order.item' }),
      tab('库存信息', 'inbox', 'stock.list', 'stockPageInfo', stock('html/dot').lines, { query: 'queryStockData', product: 'prodCode' }),
    ],
  },
  storedKaStore: {
    folder: 'html/kaStoreOffLine',
    form: 'html/kaStoreOffLine/kaStore.item',
    facts: [
      { kind: 'show', name: 'distributorErpCode', label: 'ERP站点ID' },
      { kind: 'show', name: 'distributorErpId', label: 'ERP客户编码' },
      { kind: 'show', name: 'acctCode', label: '网点编码' },
      { kind: 'show', name: 'acctName', label: '网点名称' },
      { kind: 'show', name: 'acctParentCode', label: '客户编码' },
      { kind: 'show', name: 'acctParentName', label: '客户名称' },
      { kind: 'show', name: 'xattr7', label: '所属系统' },
      ...shared,
    ],
    tabs: [
      tab('进销存管理', 'inbox', 'psi.list', 'psiPageInfo', (row: Stored) => [{ text: row.prodCode, end: [{ text: '查询', tone: 'main' }] }, named(row)], {
        query: 'queryPsiData', product: 'prodId', item: 'html/kaStoreOffLine/psi.history',
      }),
      tab('批次管理', 'calendar', 'batch.list', 'batchPageInfo', batches(kaStore).lines, {
        query: 'querykaBatchData', product: 'prodCode', item: 'html/kaStoreOffLine/batch.item',
      }),
      tab('订单信息', 'cart', 'order.list', 'orderPageInfo', (row: Order & Stored) => [
        { text: row.orderNo },
        { text: getlov(row.orderTypeVal, 'QZ_SALES_ORDER_TYPE'), tags: [statusText(row.status)] },
        { text: row.submitter, end: [row.status === 'New' ? timeText(row.created) : (row.submitTime ?? '')] },
      ], { query: 'queryDirectOrderData', item: 'html/kaStoreOffLine/order.item' }),
      tab('库存信息', 'wallet', 'stock.list', 'stockPageInfo', (row: Stored) => [
        { text: row.prodCode }, { text: shortName(row), name: true, end: [`${row.minimumUnitNum ?? 0}提`] }, noted(row),
      ], { query: 'querykaStockData', product: 'prodId', item: 'html/kaStoreOffLine/stock.item' }),
    ],
  },
} satisfies Record<string, StoredAccount>

export type StoredName = keyof typeof storedAccounts
