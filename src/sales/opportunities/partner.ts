import { watch } from 'vue'
import { isEmpty, readNumber } from '@/app/helpers'
import { cny } from '@/filters'
import { money } from '@/goods/amounts'
import { returnTo } from '@/navigation/menus'
import type { ModuleForm } from '@/records/module'
import type { ManagedOpportunity } from './crm'
import { actionsOf, chooseCustomer, freshOpportunity, OPPORTUNITIES, TABS, type ListedModule } from './opportunity'

type Amount = number | string

/** Partners sell licences and days of work in place of goods. */
interface PartnerOpportunity extends ManagedOpportunity {
  /** Licences in a year. */
  price?: Amount
  qty?: Amount
  totalAmount?: Amount
  /** Days of work. */
  dayPrice?: Amount
  dayAmount?: Amount
  dayTotal?: Amount
  yearTotal?: Amount
  threeyearTotal?: Amount
  saleTeam?: string
  sailAchievement?: Amount
  sailSupport?: string
  decisionMaker?: string
  riskAssess?: string
  risk?: string
  nextPlan?: string
}

/** 0 unless both are known. */
function both(one: unknown, other: unknown, join: (one: number, other: number) => number): Amount {
  if (isEmpty(one) || isEmpty(other)) return 0
  const result = join(readNumber(one), readNumber(other))
  return Number.isNaN(result) ? result : money(result)
}

export function forecast({ price, qty, dayPrice, dayAmount }: PartnerOpportunity) {
  const times = (one: number, other: number) => one * other
  const totalAmount = both(qty, price, times)
  const dayTotal = both(dayPrice, dayAmount, times)
  return { totalAmount, dayTotal, amount: both(totalAmount, dayTotal, (one, other) => one + other) }
}

function prepare(form: ModuleForm<PartnerOpportunity>): void {
  const isFirst = !Object.hasOwn(form, 'followUps')
  OPPORTUNITIES.opened(form)
  if (isFirst) watch(() => forecast(form.record), (sums) => void Object.assign(form.record, sums), { immediate: true, flush: 'sync' })
}

const MENU = 'vorlani_opty'
const day = { kind: 'date', xday: true } as const

export const partnerOpportunities: ListedModule<PartnerOpportunity> = {
  ...OPPORTUNITIES,
  menu: MENU,
  page: 'html/opty/vorlani.opty.item.main',
  created: 'rightplusmenuVorlaniNewOpty',
  filters: ['按商机状态筛选', '按赢单率筛选', '按商机来源筛选', '按销售区域筛选'],
  arrows: true,
  fresh: () => freshOpportunity('初步接洽', '0'),
  locked: ({ status }) => status === '已完成',
  opened: prepare,
  rows: (form) => [
    { title: '基本信息', fold: 'open' },
    { kind: 'text', name: 'optyName', label: '商机名称', required: true, clearable: true },
    { kind: 'pick', name: 'accnt', label: '客户名称', required: true, placeholder: '请选择客户', pick: (opportunity) => chooseCustomer(opportunity, form) },
    { kind: 'lov', name: 'stage', label: '商机阶段', lovType: 'OPTY_STAGE', required: true, pickRequired: true },
    { kind: 'lov', name: 'source', label: '商机来源', lovType: 'OPTY_SOURCE' },
    { kind: 'lov', name: 'status', label: '商机状态', lovType: 'OPTY_STATUS' },
    { kind: 'show', name: 'emp', label: 'Vorlani销售', required: true },
    { kind: 'show', name: 'managerOrgName', label: '所属组别' },
    { kind: 'amount', name: 'price', label: 'license单价' },
    { kind: 'text', name: 'qty', label: 'license数量预测', inputmode: 'decimal' },
    { kind: 'show', name: 'totalAmount', label: '年license金额预测', as: ({ totalAmount }) => cny(totalAmount) },
    { kind: 'amount', name: 'dayPrice', label: '实施人天单价' },
    { kind: 'text', name: 'dayAmount', label: '实施人天预测', inputmode: 'decimal' },
    { kind: 'show', name: 'dayTotal', label: '实施费用预测', as: ({ dayTotal }) => cny(dayTotal) },
    { kind: 'show', name: 'amount', label: '商机总金额', required: true, as: ({ amount }) => cny(amount) },
    { kind: 'amount', name: 'yearTotal', label: '客户本年需支付费用' },
    { kind: 'amount', name: 'threeyearTotal', label: '三年合同额预测' },
    { ...day, name: 'startDt', label: '预计成单日期' },
    { kind: 'percent', name: 'rate', label: '赢单率', required: true },
    { title: '更多信息', fold: 'open' },
    { kind: 'lov', name: 'optyGrade', label: '商机等级', lovType: 'OPTY_GRADE' },
    { kind: 'text', name: 'optyAddr', label: '商机地址' },
    { kind: 'lov', name: 'salesArea', label: '销售区域', lovType: 'SALES_AREA' },
    { kind: 'text', name: 'salesman', label: 'Quor销售' },
    { kind: 'text', name: 'saleTeam', label: '销售Team' },
    { kind: 'amount', name: 'sailAchievement', label: '预计Quor销售及Team业绩' },
    { kind: 'text', name: 'sailSupport', label: '售前支持' },
    { kind: 'text', name: 'decisionMaker', label: '关键决策人' },
    { kind: 'text', name: 'riskAssess', label: '风险' },
    { kind: 'lov', name: 'risk', label: '风险评估', lovType: 'RISK_ASSESS' },
    { kind: 'text', name: 'businessScope', label: '业务范围' },
    { ...day, name: 'deadline', label: '跟进截至日期' },
    { kind: 'text', name: 'competitor', label: '竞争对手及产品' },
    { kind: 'lov', name: 'resultFactor', label: '赢/丢单原因', lovType: 'OPTY_RESULT_FACTOR', title: '成交/失单原因', pickRequired: true },
    { kind: 'textarea', name: 'resultReason', label: '赢/丢单说明', rowNum: 2 },
    { kind: 'textarea', name: 'nextPlan', label: '下一步计划', rowNum: 3 },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'optyName', text: '请输入商机名称!' },
    { field: 'accnt', text: '请选择客户!' },
    { field: 'stage', text: '请选择商机阶段!' },
    { field: 'rate', text: '请输入成交概率!' },
  ],
  actions(form) {
    const { remove, save } = actionsOf(form, MENU)
    const become = form.does({
      text: '生成客户', path: '/mobile/account/optyToAccount', done: '客户生成成功!', refused: '客户生成失败:', failed: '系统错误！',
      disabled: form.isNew, always: true, unchecked: true, keeps: true,
      body: ({ accntId }) => ({ id: accntId, acctStatus: 'IMPLEMENTING' }),
      then: () => returnTo('vrl-account'),
    })
    return [remove, become, save]
  },
  tabs: (form) => [{ name: '基本信息', iconValue: 'home', url: 'html/opty/vorlani.opty.item' }, TABS.followUps(form)],
}
