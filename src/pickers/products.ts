/*
 * Describes the pickers for products, price lists, order types and product classes: where the rows
 * come from, what is sent along, which row is marked and which lines a row shows. The entries are
 * plain settings given to `picker`, and those that share a list spread a common object and change
 * what differs. Values from `root` are read inside functions, so they are taken when called and
 * not when the module loads.
 */
import { root } from '@/app/state'
import type { Line } from '@/components/rowLines'
import { cny } from '@/filters'
import { joined, picker, type Opening } from './pick.controller'
import type {
  BigClassRow, OrderTypeRow, PriceListRow, ProductModelRow, ProductRow, SmallClassRow,
} from './rows'

const PRODUCTS = '/mobile/pick/queryProduct'

const product = {
  title: '产品列表',
  path: PRODUCTS,
  current: () => root.currentSelectProd,
  none: {},
  // `||` makes an empty abbreviation fall back to the full name too, which `??` would not.
  shows: (row: ProductRow): Line[] => [
    row.abbreviation || row.prodName,
    joined('/', row.prodCode, row.modelName),
    { text: `${cny(row.price)}/${cny(row.promoPrice)}`, tone: 'bad' },
  ],
}

/** The main one of an account's price lists, organisations and so on. */
export const main = (flag: string | undefined): Line[] => (flag === 'Y' ? [{ text: '主要', tone: 'bad' }] : [])

/**
 * Shared by the big and small class lists; `select.product.type` replaces it with an empty object.
 */
const CLASS_REFUSED = { refused: '操作失败：' }

/**
 * `as const` keeps `key` as the literal 'descTypeBill' instead of widening it to any string.
 */
const smallClass = {
  title: '产品小类列表',
  path: '/qz/product/queryProdCategory',
  // The big class comes from the page data that `pickOrderTypeSmall` hands over; a page opened
  // without data sends an empty string.
  params: ({ data }: Opening) => ({ descLogisBill: data?.descLogisBill ?? '' }),
  whole: CLASS_REFUSED,
  key: 'descTypeBill',
  // An empty string or undefined becomes null, so there is one value for no choice.
  current: () => root.currentSelectOrderTypeSmall || null,
  none: {},
  shows: (row: SmallClassRow) => [row.descTypeBill],
} as const

/**
 * Has no `none`, because `select.order.type` uses it unchanged; `order.type.pick` adds that
 * itself.
 */
const orderType = {
  title: '订单类型',
  path: '/mobile/directOrder/queryOrderType',
  params: () => ({ marketCenter: root.user.marketingCenterType }),
  whole: {},
  key: 'orderTypeCode' as const,
  current: () => root.currentSelectOrderType || null,
  shows: (row: OrderTypeRow) => [row.orderTypeVal],
}

export const productPickers = {
  'prod.type.pick': picker<ProductModelRow>({
    title: '产品型号',
    path: '/mobile/pick/queryProdType',
    searchModel: 'prodTypePickController',
    current: () => root.currentSelectProdModel,
    none: {},
    shows: (row) => [row.modelName, joined('/', row.company, row.comments)],
  }),
  'product.pick': picker<ProductRow>({ ...product, searchModel: 'productPickController' }),
  'tesmo.pick.prod': picker<ProductRow>({ ...product, searchModel: 'productMorePickController', tap: 'mark' }),
  'price.table.pick': picker<PriceListRow>({
    title: '价格表',
    path: '/qz/picker/queryPickerPriceLists',
    // This path takes the account as `acctId`, while the multiple price list below sends
    // `accntId`, filled from `currentSelectDealerId`.
    params: () => ({ acctId: root.currentSelectAccntId }),
    searchModel: 'pricePickController',
    key: 'priceListId',
    shows: (row) => [row.priceListName, row.currency ?? ''],
  }),
  'priceList.multi.pick': picker<PriceListRow>({
    title: '所选的价格表',
    path: '/mobile/pick/queryMultiPriceList',
    params: () => ({ accntId: root.currentSelectDealerId }),
    tap: 'nothing',
    // `main` gives an empty array unless the flag is 'Y', so other rows get no second line.
    shows: (row) => [row.priceListName, ...main(row.isAcctDefault)],
  }),
  'order.type.pick': picker<OrderTypeRow>({ ...orderType, title: '订单类型列表', none: {} }),
  // An order always has one.
  'select.order.type': picker<OrderTypeRow>(orderType),
  'order.type.big.pick': picker<BigClassRow>({
    title: '产品大类列表',
    path: '/mobile/directOrderItem/queryLogisBill',
    whole: CLASS_REFUSED,
    key: 'descLogisBill',
    current: () => root.currentSelectOrderTypeBig || null,
    none: {},
    shows: (row) => [row.descLogisBill],
  }),
  'order.type.small.pick': picker<SmallClassRow>(smallClass),
  // The same classes, as forecasts ask for them.
  'select.product.type': picker<SmallClassRow>({ ...smallClass, title: '产品类型', whole: {} }),
}
