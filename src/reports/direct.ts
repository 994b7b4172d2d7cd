import { getDateForNDay } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { showAlert } from '@/app/alert'
import type { Column } from '@/components/columns'
import type { Row as FormRow } from '@/forms/row'
import { unitText } from '@/goods/lines'
import { pick } from '@/pickers/protocol'
import { scopeOf } from './filters'
import type { Report, ReportState } from './report'
import type { TwoUnits } from './sales'

type Amount = number | string

interface Classes {
  descLogisBill: string
  descTypeBill: string
}

export interface OrderQuery {
  created: string
  shipDate: string
  orderType: string
  orderTypeName: string
}

/** A store or product of the list above. */
export interface Chosen {
  id: string
  name: string
}

interface Line {
  acctId: string
  acctName: string
  prodId: string
  prodName: string
  abbreviation: string
  fstName: string
  orderCount: Amount
  orderQtyUnit: TwoUnits
  orderStoreAmount: Amount
  orderProdAmount: Amount
  orderPostnAmount: Amount
  afterAmount: Amount
}

const answers = { refused: (reason: string) => `操作失败：${reason}`, failed: () => '操作异常' }
const noClasses = { descLogisBill: '', descTypeBill: '' }
const orders = (): OrderQuery => ({
  created: '', shipDate: getDateForNDay(1), orderTypeName: '普通订单',
  orderType: root.user.marketingCenterType === 'NormalSalesCenter' ? 'Ordinary Order' : 'Ordinary Order1',
})

const orderDay = { kind: 'date', name: 'created', label: '下单日期', placeholder: '下单日期选择', xday: true, clearable: true } as const
const shipDay = { kind: 'date', name: 'shipDate', label: '送货日期', placeholder: '送货日期选择', xday: true, clearable: true } as const

/** Today's orders are the latest that there can be. */
const orderRows = (stack: PageStack): FormRow<OrderQuery>[] => [
  { ...orderDay, max: getDateForNDay(0) },
  shipDay,
  {
    kind: 'pick', name: 'orderTypeName', label: '订单类型', placeholder: '订单类型选择',
    async pick(query) {
      const row = await pick('order.type.pick', stack, { currentSelectOrderType: query.orderType })
      if (row !== undefined) Object.assign(query, { orderType: row?.orderTypeCode ?? '', orderTypeName: row?.orderTypeVal ?? '' })
    },
  },
]

/** Big and small class of the products. Each answer asks again, and a new big class drops the small one. */
const classRows = <Query extends Classes>(report: ReportState<Query, never>, missing: string): FormRow<Classes>[] => [
  {
    kind: 'pick', name: 'descLogisBill', label: '产品大类', placeholder: '产品大类选择',
    async pick({ descLogisBill }) {
      const row = await pick('order.type.big.pick', report.stack, { currentSelectOrderTypeBig: descLogisBill })
      if (row !== undefined) report.query = { ...report.query, descLogisBill: row?.descLogisBill ?? '', descTypeBill: '' }
    },
  },
  {
    kind: 'pick', name: 'descTypeBill', label: '产品小类', placeholder: '产品小类选择',
    async pick({ descLogisBill, descTypeBill }) {
      if (!descLogisBill) return showAlert(missing)
      const row = await pick('order.type.small.pick', report.stack, { currentSelectOrderTypeSmall: descTypeBill }, { descLogisBill })
      if (row !== undefined) report.query = { ...report.query, descTypeBill: row?.descTypeBill ?? '' }
    },
  },
]

/** Rounded after every addition, as the office does it. */
const total = (rows: readonly Line[], field: 'orderStoreAmount' | 'orderProdAmount' | 'orderPostnAmount' | 'afterAmount') =>
  rows.length ? rows.reduce((sum, row) => Math.round((sum + (Number(row[field]) || 0)) * 100) / 100, 0).toFixed(2) : 0

const product = ({ abbreviation, prodName }: Pick<Line, 'abbreviation' | 'prodName'>) => abbreviation || prodName
const quantity: Column<Line> = {
  title: '开单数', number: true,
  value: ({ orderQtyUnit: qty }) => `${qty.maxUnitCount}${unitText(qty.maxUnitName)}${qty.minUnitCount}${unitText(qty.minUnitName)}`,
}
const amount = (title: string, field: 'orderStoreAmount' | 'orderProdAmount' | 'orderPostnAmount' | 'afterAmount'): Column<Line> =>
  ({ title, number: true, value: (row) => row[field] })

const own = ({ orderTypeName: _, ...query }: OrderQuery & Partial<Classes>) => ({ ...query, postnId: root.user.postn_id })

export const storeOrders: Report<OrderQuery, Line> = {
  title: '网点开单统计', path: '/mobile/QzReport/queryStoreDirectCount', isOfOrders: true, answers,
  query: orders,
  filters: ({ stack }) => orderRows(stack),
  sent: own,
  figures: (rows) => [['开单网点数量', rows.length], ['网点金额合计', total(rows, 'orderStoreAmount')]],
  columns: (report) => [
    {
      title: '网点名称', value: ({ acctName }) => acctName,
      open: ({ acctId: id, acctName: name }) => report.stack.pushPage('html/form/store.direct.detail', { ...report.query, id, name }),
    },
    { title: '订单行数', number: true, value: ({ orderCount }) => orderCount },
    amount('订单金额', 'orderStoreAmount'),
  ],
}

/** What the list above was asked for, shown as it is. */
const given = <Query extends OrderQuery>(): FormRow<Query>[] => [
  { ...orderDay, readOnly: true, clearable: false, visible: ({ created }: Query) => Boolean(created) } as FormRow<Query>,
  { ...shipDay, readOnly: true, clearable: false, visible: ({ shipDate }: Query) => Boolean(shipDate) } as FormRow<Query>,
]

export const ordersOfStore: Report<OrderQuery & Classes & Chosen, Line, OrderQuery & Chosen> = {
  title: ({ name }) => name, path: '/mobile/QzReport/queryStoreDirectDetail', isOfOrders: true, answers,
  query: (data) => ({ ...data, ...noClasses }),
  filters: (report) => [
    ...given<OrderQuery>(),
    { kind: 'show', name: 'orderTypeName', label: '订单类型', visible: ({ orderType }) => Boolean(orderType) },
    ...classRows(report as never, '请选择产品大类'),
  ],
  sent: ({ id, name: _, ...query }) => ({ ...own(query), acctId: id }),
  figures: (rows) => [['开单总额(元)', total(rows, 'afterAmount')], ['开单品项', rows.length]],
  columns: () => [{ title: '产品名称', value: product }, quantity, amount('开单金额(元)', 'afterAmount')],
}

export const productOrders: Report<OrderQuery & Classes, Line> = {
  title: '产品开单统计', path: '/mobile/QzReport/queryProdDirectCount', isOfOrders: true, answers,
  query: () => ({ ...orders(), ...noClasses }),
  filters: (report) => [...orderRows(report.stack), ...classRows(report as never, '请选择产品大类！')],
  sent: own,
  figures: (rows) => [['开单总额(元)', total(rows, 'orderProdAmount')], ['开单品项', rows.length]],
  columns: (report) => [
    {
      title: '产品名称', value: product,
      open: ({ prodId: id, prodName: name }) => report.stack.pushPage('html/form/product.order.detail', { ...report.query, id, name }),
    },
    quantity, amount('开单金额(元)', 'orderProdAmount'),
  ],
}

export const ordersOfProduct: Report<OrderQuery & Chosen, Line, OrderQuery & Chosen> = {
  title: ({ name }) => name, path: '/mobile/QzReport/queryProdDirectDetail', isOfOrders: true, answers,
  query: (data) => ({ ...data }),
  filters: () => given(),
  sent: ({ id: prodId, created, shipDate, orderType }) => ({ prodId, postnId: root.user.postn_id, created, shipDate, orderType }),
  figures: (rows) => [['开单总额(元)', total(rows, 'orderProdAmount')], ['开单网点数', rows.length]],
  columns: () => [{ title: '网点名称', value: ({ acctName }) => acctName }, quantity, amount('开单金额(元)', 'orderProdAmount')],
}

interface Forecast extends Pick<Line, 'abbreviation' | 'prodName'> {
  forecastTotalNum: number
  transfer: number
  minunit: string
}

export const forecasts: Report<Classes & { created: string; deliveryDate: string }, Forecast> = {
  title: '直营预报报表', path: '/mobile/directForecast/queryDirectReport', answers,
  query: () => ({ created: '', deliveryDate: getDateForNDay(1), ...noClasses }),
  filters: (report) => [
    { ...orderDay, label: '预报日期', placeholder: '预报日期选择', max: getDateForNDay(0) },
    { ...shipDay, name: 'deliveryDate' },
    ...classRows(report as never, '请选择产品大类！'),
  ],
  sent: (query) => ({ ...query, postnId: root.user.postn_id }),
  figures: (rows) => [['产品数量', rows.length]],
  columns: () => [
    { title: '产品名称', value: product },
    {
      title: '预报数', number: true,
      // A product without a case is counted by the piece.
      value: ({ forecastTotalNum: all, transfer, minunit }) => `${transfer > 0 ? `${Math.trunc(all / transfer)}箱${all % transfer}` : all}${minunit}`,
    },
  ],
}

export const orderAmounts: Report<OrderQuery & { securityModel: string }, Line> = {
  title: '开单金额统计', path: '/mobile/QzReport/queryPostnDirectCount', answers,
  query: () => ({ ...orders(), securityModel: scopeOf('formOrderAmountCount') }),
  filters: ({ stack }) => orderRows(stack),
  sent: ({ securityModel, created, shipDate, orderType }) => ({ securityModel, created, shipDate, orderType }),
  figures: (rows) => [['开单总额（元）', total(rows, 'orderPostnAmount')]],
  columns: () => [
    { title: '业务员', value: ({ fstName }) => fstName },
    { title: '订单行数', number: true, value: ({ orderCount }) => orderCount },
    amount('开单金额（元）', 'orderPostnAmount'),
  ],
}
