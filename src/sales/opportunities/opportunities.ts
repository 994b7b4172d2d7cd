import { actionsOf, chooseContact, chooseCustomer, chooseSalesman, freshOpportunity, OPPORTUNITIES, TABS, type ListedModule, type Opportunity } from './opportunity'

const MENU = 'opty'
const day = { kind: 'date', xday: true } as const

export const opportunities: ListedModule<Opportunity> = {
  ...OPPORTUNITIES,
  menu: MENU,
  page: 'html/opty/opty.item.main',
  discussed: () => 'opty',
  filters: ['按组织筛选', '按地区筛选'],
  created: 'rightplusmenuNewOpty',
  fresh: () => ({ ...freshOpportunity('初步接洽', '20'), typeCd: '普通商机' }),
  locked: ({ status }) => status === 'Committed',
  rows: (form) => [
    { title: '基本信息', fold: 'open' },
    { kind: 'text', name: 'optyName', label: '商机名称', required: true, clearable: true },
    { kind: 'text', name: 'optyAddr', label: '商机地址' },
    { kind: 'pick', name: 'accnt', label: '客户', required: true, placeholder: '请选择客户', pick: (opportunity) => chooseCustomer(opportunity, form) },
    { kind: 'lov', name: 'stage', label: '商机阶段', lovType: 'OPTY_STAGE', required: true, pickRequired: true },
    { kind: 'lov', name: 'source', label: '商机来源', lovType: 'OPTY_SOURCE' },
    { kind: 'show', name: 'status', label: '商机状态', lovType: 'OPTY_STATUS' },
    { kind: 'number', name: 'amount', label: '预计销售金额', required: true },
    { kind: 'number', name: 'rate', label: '成交概率', required: true },
    { title: '更多信息', fold: 'open' },
    { kind: 'lov', name: 'typeCd', label: '商机类型', lovType: 'OPTY_TYPE_CD' },
    { ...day, name: 'startDt', label: '预计签单时间' },
    { ...day, name: 'optyDt', label: '商机收集时间' },
    { kind: 'pick', name: 'contact', label: '联系人', pick: (opportunity) => chooseContact(opportunity, form) },
    { kind: 'pick', name: 'emp', label: '销售人员', pick: (opportunity) => chooseSalesman(opportunity, form) },
    { kind: 'show', name: 'postn', label: '职位' },
    { kind: 'show', name: 'org', label: '组织' },
    { kind: 'text', name: 'prodRequire', label: '产品需求' },
    { kind: 'text', name: 'deliverAddr', label: '交货地点' },
    { ...day, name: 'deadline', label: '跟进截至日期' },
    { kind: 'show', name: 'submitDt', label: '提交日期' },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'optyName', text: '请输入商机名称!' },
    { field: 'stage', text: '请选择商机阶段!' },
    { field: 'amount', text: '请输入预计销售金额!' },
    { field: 'rate', text: '请输入成交概率!' },
  ],
  actions(form) {
    const { add, generate, remove, submit, write, save } = actionsOf(form, MENU)
    return [add, generate, remove, submit, write, save]
  },
  tabs: (form) => [{ name: '基本信息', iconValue: 'home', url: 'html/opty/opty.item' }, TABS.followUps(form), TABS.activities(form), TABS.products, TABS.photos],
}
