import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { getNowDateShort, getNowDateShortn, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { cny } from '@/filters'
import type { Action } from '@/forms/actions'
import { linesTotal, takePriceQty, takeProducts, type ProductLine } from '@/goods/productLines'
import { openNew } from '@/navigation/newRecords'
import { pickCustomer } from '@/pickers/customer'
import type { PriceQty } from '@/pickers/priceQty'
import { pick } from '@/pickers/protocol'
import { SAVE, type Deed, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'

declare module '@/app/events' {
  interface AppEvents {
    QuoteChangePriceQty: PriceQty
  }
}

interface QuotationLine extends ProductLine {
  quoteId: string | undefined
}

/** Goods offered to a customer at prices of their own, until a day. */
export interface Quotation extends ModuleRecord {
  quoteName?: string
  acctId?: string
  acctName?: string
  payAcctId?: string
  payAcctName?: string
  addressId?: string
  addr?: string
  addrType?: string
  contact?: string
  contactTel?: string
  newQuoteDate?: string
  validDate?: string
  isEffective?: string
  quoteStatus?: string
  quoteVers?: number | string
  quoteTotalAmount?: number
  orgId?: string
  postnId?: string
  prodList?: QuotationLine[]
}

type Step = 'add' | 'submit' | 'cancel' | 'revise' | 'save' | 'reject' | 'approve' | 'generate'

export interface QuotationForm extends ModuleForm<Quotation> {
  /** What is offered; typing changes nothing of it. */
  steps: readonly Step[]
}

/** The server may say a status by its code. */
const STATUSES: Record<string, string> = { New: '新建', Underway: '进行中', Submitted: '已提交', Approved: '已批准', Rejected: '已拒绝' }
const statusOf = ({ quoteStatus = '' }: Quotation) => STATUSES[quoteStatus] ?? quoteStatus

const EDITING: Step[] = ['add', 'submit', 'cancel', 'revise', 'save']
const STEPS: Record<string, Step[]> = { 新建: EDITING, 进行中: EDITING, 已拒绝: EDITING, 已提交: ['reject', 'approve'], 已批准: ['generate'] }

function stepsOf(quotation: Quotation): Step[] {
  const status = statusOf(quotation)
  const isUnnamed = status === '新建' && typeof quotation.quoteName !== 'string'
  return (STEPS[status] ?? []).filter((step) => step !== 'revise' || !isUnnamed)
}

function prepare(given: ModuleForm<Quotation>): void {
  const form = given as QuotationForm
  // "+" may hand over another record later.
  if (!Object.hasOwn(form, 'steps')) {
    on('QuoteChangePriceQty', (answer) => takePriceQty(form.record.prodList ?? [], answer))
    const total = () => form.record.prodList && linesTotal(form.record.prodList)
    watch(total, (sum) => void (sum !== undefined && (form.record.quoteTotalAmount = sum)), { immediate: true, flush: 'sync' })
  }
  form.steps = stepsOf(form.record)
}

/** What belongs to the customer. */
const NOBODY: Partial<Quotation> = { addressId: '', addr: '', addrType: '', contact: '', contactTel: '' }

async function chooseAddress(quotation: Quotation, { recordNavigator }: ModuleForm<Quotation>): Promise<void> {
  if (isEmpty(quotation.acctId)) return showAlert('请先选择客户!')
  const address = await pick('accnt.address.pick', recordNavigator, {
    currentSelectAcceptAddr: quotation.addressId, quoteSelectAcceptAddrAccntId: quotation.acctId,
  })
  if (address === undefined) return
  const { id: addressId = '', detailAddress: addr = '', addrType = '' } = address ?? {}
  Object.assign(quotation, { addressId, addr, addrType })
}

async function addProducts({ record, recordNavigator }: ModuleForm<Quotation>): Promise<void> {
  const chosen = await pick('product.more.pick', recordNavigator, { pickListParamAccountId: record.acctId, currentSelectProdList: record.prodList })
  if (!chosen) return
  record.prodList ??= []
  takeProducts(record.prodList, chosen, { quoteId: record.id })
}

function actionsOf(form: ModuleForm<Quotation>): Record<Step, Action> {
  /** A request after which the quotation may have left the tab of its list. */
  const turns = (text: string, path: string, done: string, refused: string, more: Partial<Deed<Quotation>> = {}) =>
    form.does({
      text, path: `/mobile/quote/${path}`, done, refused, failed: SAVE.failed, always: true,
      // Sent again after a lost answer, a new one is still the same.
      body: (quotation) => Object.assign(quotation, { id: quotation.id || getId() }),
      then() {
        form.list?.reload()
        form.leave()
      },
      ...more,
    })
  return {
    add: { text: '添加产品', run: () => addProducts(form) },
    submit: turns('提交', 'quoteCommitUpdate', '提交成功!', '提交失败:'),
    cancel: turns('取消报价', 'quoteCancelUpdate', '取消成功!', '取消失败:'),
    revise: turns('修订', 'quoteRevice', '修订成功!', '修订失败:', {
      unchecked: true, body: (quotation) => ({ ...quotation, quoteVers: Math.trunc(Number(quotation.quoteVers)) + 1 }),
    }),
    save: form.saves('保存'),
    reject: { ...turns('拒绝', 'quoteReject', '已拒绝!', '操作失败:'), tone: 'bad' },
    approve: turns('批准', 'quoteApprove', '已批准!', '操作失败:', { unchecked: true }),
    generate: turns('生成订单', 'quoteGenerateOrder', '订单生成成功!', '订单生成失败:', {
      unchecked: true, then: ({ result }) => openNew('html/order/order.new', 'optyGenerateOrderSuccess', result),
    }),
  }
}

export const quotations: RecordModule<Quotation> = {
  menu: 'quote',
  record: 'quoteItem',
  page: 'html/quote/quoteItem',
  created: 'rightplusmenuNewQuote',
  list: {
    path: '/mobile/quote/queryByExamplePage',
    searchModel: 'quoteList',
    tabs: { texts: ['新建', '进行中', '已提交', '全部', '已拒绝', '已批准'], param: 'quoteStatus', value: (text) => (text === '全部' ? '' : text) },
    lines: (row) => [{ text: row.quoteName, cut: true, tags: [statusOf(row)] }, { text: cny(row.quoteTotalAmount), tone: 'bad', end: [row.acctName ?? ''] }],
  },
  title: ({ quoteName }) => quoteName || '新建报价',
  fresh: (from) => ({
    newQuoteDate: getNowDateShort(), validDate: getNowDateShortn(7), isEffective: 'Y', quoteStatus: from === 'list' ? '新建' : 'New', quoteVers: '1',
    orgId: root.user.org_id, postnId: root.user.postn_id,
  }),
  locked: (quotation) => !stepsOf(quotation).includes('save'),
  opened: prepare,
  rows: (form) => [
    { title: '基本信息', fold: 'open' },
    { kind: 'text', name: 'quoteName', label: '报价单主题', required: true, clearable: true },
    {
      kind: 'pick', name: 'acctName', label: '客户', required: true, placeholder: '请选择客户',
      pick: (quotation) => pickCustomer(quotation, ['acctId', 'acctName'], form.recordNavigator, () => Object.assign(quotation, NOBODY)),
    },
    { kind: 'text', name: 'contact', label: '法人联系人', required: true },
    { kind: 'text', name: 'contactTel', label: '联系人电话', required: true, inputmode: 'tel' },
    { kind: 'date', name: 'validDate', label: '有效期至', xday: true },
    { title: '更多信息', fold: 'closed' },
    {
      kind: 'pick', name: 'payAcctName', label: '付款客户', placeholder: '请选择付款客户',
      pick: (quotation) => pickCustomer(quotation, ['payAcctId', 'payAcctName'], form.recordNavigator),
    },
    { kind: 'pick', name: 'addr', label: '收货地址', placeholder: '请选择收货地址', pick: (quotation) => chooseAddress(quotation, form) },
    { kind: 'date', name: 'newQuoteDate', label: '报价日期', xday: true },
    { kind: 'show', name: 'quoteStatus', label: '状态', as: statusOf },
    { kind: 'show', name: 'quoteVers', label: '版本' },
  ],
  checks: [
    { field: 'quoteName', text: '请先填写报价单主题!' },
    { field: 'acctName', wrong: ({ acctId }) => isEmpty(acctId), text: '请先选择客户!' },
    { field: 'contact', text: '请先填写法人联系人名称!' },
    { field: 'contactTel', text: '请先填写法人联系人电话!' },
    // Lines of which one has lost its price come to no number.
    { wrong: ({ quoteTotalAmount }) => !quoteTotalAmount, text: ({ quoteTotalAmount }) => (Number.isNaN(quoteTotalAmount) ? '产品价格无效!' : '请添加产品行!') },
  ],
  save: { ...SAVE, path: '/mobile/quote/upsert' },
  actions(form) {
    const actions = actionsOf(form)
    return (form as QuotationForm).steps.map((step) => actions[step])
  },
}
