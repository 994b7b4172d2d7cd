import { root } from '@/app/state'
import { cny } from '@/filters'
import type { Action } from '@/forms/actions'
import type { Row, Rows } from '@/forms/row'
import { returnTo } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import type { Deed, ModuleForm, ModuleList, ModuleRecord, RecordModule } from '@/records/module'
import { getId } from '@/services/ids'
import { pageInfo } from '@/services/page'

/** Its groups of photos. The rows that show them are named after them. */
export const PHOTOS = ['creditCert', 'creditAuth', 'creditSpouseCert', 'creditSpouseAuth'] as const

/** A customer asks for a loan: what the check of his credit needs to know. */
export interface Application extends ModuleRecord, Partial<Record<(typeof PHOTOS)[number], never>> {
  createdBy?: string
  orgId?: string
  postnId?: string
  accntName?: string
  phoneNum?: string
  /** In units of ten thousand yuan. */
  applyAmount?: string
  certType?: string
  certNum?: string
  prodId?: string
  prodName?: string
  isMarray?: string
  spouseName?: string
  spousePhone?: string
  spouseCertType?: string
  spouseCertNum?: string
  opFlag?: string
  isApply?: string
  isMark?: string
  applyDt?: string
}

async function chooseProduct({ record, recordNavigator }: ModuleForm<Application>): Promise<void> {
  const product = await pick('product.pick', recordNavigator, { currentSelectProd: record.prodId })
  if (product !== undefined) Object.assign(record, { prodId: product?.id ?? '', prodName: product?.prodName ?? '' })
}

/** Both requests send the whole application; only `opFlag` tells the server to check the credit, so the other never carries it. */
function requests(form: ModuleForm<Application>, deed: Pick<Deed<Application>, 'text' | 'done' | 'main'>, mark: Partial<Application>, opFlag?: string): Action {
  return form.does({
    ...applications.save,
    ...deed,
    body: (application) => ({ ...application, opFlag }),
    then() {
      if (form.isNew) return returnTo(applications.menu)
      Object.assign(form.record, mark)
      form.leave()
    },
  })
}

const certificates: Row<Application> = { kind: 'show', name: 'creditCert', label: '证件照片(上传证件照片)' }

export const titleOf = ({ accntName }: Application): string => accntName || '新建信用申请'

export const applications: RecordModule<Application> = {
  menu: 'creditApply',
  record: 'creditApplyItem',
  page: 'html/creditApply/credit.apply.item',
  list: {
    path: '/mobile/CreditApply/getInfo',
    searchModel: 'creditApplyList',
    lines: (row) => [
      { text: row.accntName, end: [row.isApply ?? ''] },
      { text: `${row.applyDt ?? ''} | ${cny(row.applyAmount)}`, end: [row.isMark ?? ''] },
    ],
  },
  title: titleOf,
  fresh: () => ({ id: getId(), dataOperationType: 'new', createdBy: root.user.id, orgId: root.user.org_id, postnId: root.user.postn_id }),
  rows: (form) => [
    { kind: 'text', name: 'accntName', label: '客户名称', required: true, placeholder: '请输入客户名称', clearable: true },
    { kind: 'text', name: 'phoneNum', label: '手机号', required: true, placeholder: '请输入手机号', inputmode: 'tel', clearable: true },
    { kind: 'amount', name: 'applyAmount', label: '申请金额(万元)', required: true, placeholder: '请输入申请金额(万元)' },
    { kind: 'lov', name: 'certType', label: '证件类型', lovType: 'CERTIFICATE_TYPE', pickRequired: true },
    { kind: 'text', name: 'certNum', label: '证件号', required: true, placeholder: '请输入证件号', clearable: true },
    certificates,
    { kind: 'pick', name: 'prodName', label: '申请产品', pick: () => chooseProduct(form) },
    { kind: 'show', name: 'creditAuth', label: '客户征信授权书(上传授权书照片)' },
    { kind: 'lov', name: 'isMarray', label: '婚姻状态', lovType: 'IS_MARRY', pickRequired: true },
    { title: '配偶信息', fold: 'open' },
    { kind: 'text', name: 'spouseName', label: '姓名', placeholder: '请输入姓名', clearable: true },
    { kind: 'text', name: 'spousePhone', label: '手机号', placeholder: '请输入手机号', inputmode: 'tel', clearable: true },
    { kind: 'lov', name: 'spouseCertType', label: '证件类型', lovType: 'CERTIFICATE_TYPE', placeholder: '请选择证件类型', pickRequired: true },
    { kind: 'text', name: 'spouseCertNum', label: '证件号', placeholder: '请输入证件号', clearable: true },
    { ...certificates, name: 'creditSpouseCert' },
    { kind: 'show', name: 'creditSpouseAuth', label: '配偶征信授权书(上传授权书照片)' },
  ],
  checks: [
    { field: 'accntName', text: '客户名称必填.' },
    { field: 'phoneNum', text: '手机号必填.' },
    { field: 'applyAmount', text: '申请金额必填.' },
    { field: 'certNum', text: '证件号必填.' },
  ],
  save: { path: '/mobile/CreditApply/commit', refused: '请求失败:', failed: '系统错误！' },
  actions: (form) => [
    requests(form, { text: '预打分申请', done: '预打分申请成功!' }, { isMark: '已打分' }),
    requests(form, { text: '提交征信申请', done: '提交征信申请成功!', main: true }, { isApply: '查询中' }, 'commit'),
  ],
}

const NO_FILTER = { accntName: '', phoneNum: '', amoutStart: '', amoutEnd: '', applyStartDt: '', applyEndDt: '' }
type Filter = typeof NO_FILTER

export const FILTERS: Rows<Filter> = [
  { kind: 'text', name: 'accntName', label: '客户名称' },
  { kind: 'text', name: 'phoneNum', label: '客户手机', inputmode: 'tel' },
  { kind: 'number', name: 'amoutStart', label: '申贷金额区间' },
  { kind: 'dates', name: 'applyStartDt', end: 'applyEndDt', label: '申请日期区间' },
]

export interface Applications extends ModuleList<Application> {
  creditApplySearchItem: Filter
  /** The filters are on show in place of the list. */
  isSifting: boolean
  siftShow(): void
  reSet(): void
  searchList(): void
}

/** What the list can be narrowed by. The filters open empty; those confirmed last hold until the next are. */
export function siftController(screen: Applications): void {
  Object.assign(screen, {
    isSifting: false,
    reSet: () => void (screen.creditApplySearchItem = { ...NO_FILTER }),
    siftShow() {
      if (!screen.isSifting) screen.reSet()
      screen.isSifting = !screen.isSifting
    },
    searchList() {
      const [first] = screen.CURRENT_TOP_SHOW
      if (first) Object.assign(screen, { currentvalue: first.value, security: first.security })
      screen.records = pageInfo(applications.list.path, { ...screen.creditApplySearchItem })
      screen.initData()
      screen.isSifting = false
    },
  } satisfies Partial<Applications>)
  screen.reSet()
}
