/*
 * Describes dealer agreements for the shared list and form: paths, rows, checks, tabs and the
 * values of a new record. The sales fields are built from the keys of GOODS, so the types, the
 * input rows and the totals all follow from that one table. Totals are worked out from the record
 * when they are shown and have no field of their own. The dealer is the one part filled from a
 * picker, through chooseDealer, which also empties what belonged to the dealer before.
 */
import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { Row, Rows } from '@/forms/row'
import { pick } from '@/pickers/protocol'
import { grouped, sum } from '@/records/contract'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'

/** What is sold, by the start of its fields: those end in Monthly, Annual and City, for the distribution area with a 1 behind. */
const GOODS = { solid: '实木', layers: '多层', tlayers: '三层', bamboo: '竹地板', intensify: '强化', env: '生态' } as const
type Good = keyof typeof GOODS
/**
 * Empty for the direct area, '1' for distribution; it is the last part of a field name.
 */
type Area = '' | '1'
/**
 * Six goods, three endings and two areas make 36 names, such as solidMonthly and solidMonthly1. A
 * good added to GOODS gets its fields here without further work.
 */
type Target = `${Good}${'Monthly' | 'Annual' | 'City'}${Area}`

/** A dealer's agreement for a year, with what he is to sell. */
export interface Agreement extends ModuleRecord, Partial<Record<Target, string>> {
  orgId?: string
  postnId?: string
  createdBy?: string
  /**
   * Identifies the dealer; the two names below are set together with it. The check reported on
   * acctName looks at this id, so a name alone isn't enough to save.
   */
  accntId?: string
  acctName?: string
  acctAgencyName?: string
  area?: string
  province?: string
  city?: string
  district?: string
  villages?: string
  dealerPhone?: string
  signer?: string
  agrBody?: string
  identity?: string
  lincense?: string
  taxCert?: string
  agrNumber?: string
  status?: string
  contact?: string
  addr?: string
  fixedPhone?: string
  drtArea?: string
  dstArea?: string
  entity?: string
  deposit?: string
  /**
   * This and the next two are what the total 合计 adds up.
   */
  projTarget?: string
  ebizTarget?: string
  famTarget?: string
  firstRep?: string
  lastRep?: string
  saleSession?: string
  storeNum?: string
  yrsStoreNum?: string
  newTarget?: string
  refitTarget?: string
  /**
   * Typed in by hand and part of no total.
   */
  wovantAmount?: string
  audSituation?: string
  comments?: string
}

/**
 * Object.keys returns the keys in the order they are written, which is therefore the order of the
 * rows. The cast is needed because it is typed as string[].
 */
const goods = Object.keys(GOODS) as Good[]
/**
 * Gathers one field for each good in each area and adds them up. For 'Annual' with both areas that
 * is twelve fields, solidAnnual to envAnnual1; if only 100, 20.5 and 9 are filled in, the result
 * is 129.5. City fields are text and are excluded by the type of span. When nothing is filled in,
 * the total shows as empty text and not as 0.
 */
const sold = (agreement: Agreement, span: 'Monthly' | 'Annual', areas: Area[]) =>
  sum(areas.flatMap((area) => goods.map((good) => agreement[`${good}${span}${area}`])))
/**
 * Takes a function instead of a value, so that the total is worked out from the record each time
 * the row is shown. The row has no name, as there is no field to write to.
 */
const computed = (label: string, total: (agreement: Agreement) => number | ''): Row<Agreement> => ({
  kind: 'show', label, as: (agreement) => grouped(total(agreement)),
})

/**
 * name only starts the labels of the totals, while area decides which fields are used. With '1'
 * the rows write to solidMonthly1 and its like, and the totals add only those. Each call gives 18
 * input rows and two totals.
 */
const targets = (name: string, area: Area): Rows<Agreement> => [
  ...goods.flatMap((good): Row<Agreement>[] => [
    { kind: 'number', name: `${good}Monthly${area}`, label: `${GOODS[good]}月度销量` },
    { kind: 'number', name: `${good}Annual${area}`, label: `${GOODS[good]}年度销量` },
    { kind: 'text', name: `${good}City${area}`, label: `${GOODS[good]}出货城市` },
  ]),
  computed(`${name}月度合计`, (agreement) => sold(agreement, 'Monthly', [area])),
  computed(`${name}年度合计`, (agreement) => sold(agreement, 'Annual', [area])),
]

/** The rows of the tabs behind the first. */
export const TARGETS = {
  direct: targets('直营区域', ''),
  distribution: targets('分销区域', '1'),
  others: [
    computed('销量指标年度合计', (agreement) => sold(agreement, 'Annual', ['', '1'])),
    { kind: 'number', name: 'projTarget', label: '工程指标' },
    { kind: 'number', name: 'ebizTarget', label: '电商销量指标' },
    { kind: 'number', name: 'famTarget', label: '家庭套餐销量指标' },
    computed('合计', ({ projTarget, ebizTarget, famTarget }) => sum([projTarget, ebizTarget, famTarget])),
    { kind: 'text', name: 'firstRep', label: '期初库存' },
    { kind: 'text', name: 'lastRep', label: '期末库存' },
    { kind: 'text', name: 'saleSession', label: '全国促销活动场次' },
    { kind: 'text', name: 'storeNum', label: '现有门店数量' },
    { kind: 'text', name: 'yrsStoreNum', label: '年度门店保有量' },
    { kind: 'text', name: 'newTarget', label: '新增指标' },
    { kind: 'text', name: 'refitTarget', label: '重装指标' },
    { kind: 'text', name: 'wovantAmount', label: 'Wovant合计指标' },
    { kind: 'lov', name: 'audSituation', label: '审核情况', lovType: 'AGR_AUD_SITUATION', pickRequired: true },
    { kind: 'textarea', name: 'comments', label: '审核情况备注', rowNum: 3 },
  ],
} satisfies Record<string, Rows<Agreement>>

/** An agreement with a dealer who isn't stored yet stays with him. */
const isBound = () => (root.parentObject as ModuleRecord | undefined)?.dataOperationType === 'new'

/** What an agreement says of its dealer. */
const NOBODY: Agreement = {
  province: '', city: '', district: '', villages: '', dealerPhone: '', signer: '', agrBody: '', identity: '', lincense: '', taxCert: '', contact: '',
  addr: '', fixedPhone: '',
}

/**
 * Waits for the picker and then changes the record in place. The picker gets the form's own
 * navigator and the id of the present dealer.
 */
async function chooseDealer({ record, recordNavigator }: ModuleForm<Agreement>): Promise<void> {
  const dealer = await pick('accnt.pick', recordNavigator, { currentSelectAccnt: record.accntId, pickPurpose: 'agrSelectDealer' })
  // Undefined means that nothing was chosen, so the record stays as it is. Null goes on and clears
  // the dealer.
  if (dealer === undefined) return
  // A null answer becomes an empty object, whose missing fields then default to empty strings.
  const { id: accntId = '', acctName = '', acctAgencyName = '' } = dealer ?? {}
  // Has to come before the new id is written, because it compares the old one with it. Going from
  // A to B empties the address, phone and papers of A; choosing A again keeps them, and so does a
  // first choice, where the record had no dealer yet.
  if (!isEmpty(record.accntId) && record.accntId !== accntId) Object.assign(record, NOBODY)
  Object.assign(record, { accntId, acctName, acctAgencyName })
}

export const agreements: RecordModule<Agreement> = {
  menu: 'dealerAgreement',
  record: 'agreementItem',
  page: 'html/wovant_agreement/agreement.item.main',
  callback: 'initAgrCallback',
  reloads: true,
  list: {
    path: '/mobile/agreement/queryByExamplePage',
    searchModel: 'wovant_agreement',
    // A missing number is shown as empty text.
    lines: (row) => [{ text: row.acctAgencyName, end: [row.agrNumber ?? ''] }],
  },
  title: '合同详情',
  // A function, so each new record gets its own id and the user as known at that moment. The id
  // exists before the first save.
  fresh: () => ({ id: getId(), dataOperationType: 'new', orgId: root.user.org_id, postnId: root.user.postn_id, createdBy: root.user.id }),
  // Depends on the form because chooseDealer needs its record and navigator. isBound is handed
  // over uncalled, so the parent record is looked at when the row is used and not when this module
  // loads.
  rows: (form) => [
    { kind: 'pick', name: 'acctName', label: 'crm名称', required: true, readOnly: isBound, pick: () => chooseDealer(form) },
    { kind: 'lov', name: 'area', label: '区域', lovType: 'ACCT_REGION', pickRequired: true },
    { kind: 'address', name: 'province', label: '省市区/县' },
    { kind: 'text', name: 'villages', label: '乡镇城市' },
    { kind: 'show', name: 'acctAgencyName', label: '经销商姓名' },
    { kind: 'text', name: 'dealerPhone', label: '经销商联系方式', inputmode: 'tel' },
    { kind: 'text', name: 'signer', label: '合同签署人' },
    { kind: 'text', name: 'agrBody', label: '合同主体' },
    { kind: 'text', name: 'identity', label: '身份证' },
    { kind: 'text', name: 'lincense', label: '营业执照' },
    { kind: 'text', name: 'taxCert', label: '税务登记证' },
    { kind: 'text', name: 'agrNumber', label: '合同编号', required: true },
    { kind: 'lov', name: 'status', label: '签署状态', lovType: 'AGR_STATUS', pickRequired: true },
    { kind: 'text', name: 'contact', label: '收货人联系方式', inputmode: 'tel' },
    { kind: 'text', name: 'addr', label: '收货地址' },
    { kind: 'text', name: 'fixedPhone', label: '固定号码', inputmode: 'tel' },
    { kind: 'text', name: 'drtArea', label: '直营区域' },
    { kind: 'text', name: 'dstArea', label: '分销区域' },
    { kind: 'lov', name: 'entity', label: '所属业务实体', lovType: 'AGR_BUS_ENTITY', pickRequired: true },
    { kind: 'text', name: 'deposit', label: '品牌保证金', inputmode: 'decimal' },
  ],
  checks: [
    { field: 'agrNumber', text: '请输入合同编号!' },
    { field: 'acctName', wrong: ({ accntId }) => isEmpty(accntId), text: '请选择crm名称!' },
  ],
  save: { ...SAVE, path: '/mobile/agreement/upsert' },
  remove: { ...REMOVE, path: '/mobile/agreement/deleteById' },
  tabnum: 3,
  // The first tab is for the basic data; TARGETS has one group of rows for each of the three
  // behind it.
  tabs: () => [
    { name: '基本信息', iconValue: 'home', url: 'html/wovant_agreement/agreement.item' },
    { name: '销售指标', iconValue: 'flag', url: 'html/wovant_agreement/sale.target' },
    { name: '分销区销售指标', iconValue: 'flag', url: 'html/wovant_agreement/distribution.sale.target' },
    { name: '其他合同指标', iconValue: 'edit', url: 'html/wovant_agreement/other.sale.target' },
  ],
}
