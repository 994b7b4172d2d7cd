/*
 * Defines the managed variant of the opportunity module, in which a manager has to be named. It
 * starts from OPPORTUNITIES and replaces the menu, page, list lines, rows, checks, lock and
 * actions, while whatever it doesn't name is inherited. The pickers write straight into the record
 * that the rows and checks read. The actions are built by actionsOf from the form and the menu
 * code, and only their order is settled here.
 */
import { pick } from '@/pickers/protocol'
import type { ModuleForm, RecordModule } from '@/records/module'
import { getlov } from '@/services/lov'
import { actionsOf, amountLine, chooseCustomer, freshOpportunity, OPPORTUNITIES, TABS, type Opportunity } from './opportunity'

/** An opportunity that somebody answers for, and what became of it. */
export interface ManagedOpportunity extends Opportunity {
  managerId?: string
  managerName?: string
  /** His group. */
  managerOrgName?: string
  optyGrade?: string
  salesman?: string
  businessScope?: string
  salesArea?: string
  mainProd?: string
  competitor?: string
  resultFactor?: string
  resultReason?: string
}

const MENU = 'crmOpty'
const day = { kind: 'date', xday: true } as const

/**
 * Dismissing the picker with undefined changes nothing, while null clears the manager. His id,
 * name and group are written together, so the group shown always comes from the same answer as the
 * name.
 */
async function chooseManager(opportunity: ManagedOpportunity, { recordNavigator }: ModuleForm<ManagedOpportunity>) {
  const chosen = await pick('employee.pick', recordNavigator, { currentSelectEmp: opportunity.managerId })
  if (chosen === undefined) return
  const { id: managerId = '', name: managerName = '', managerOrgName = '' } = chosen ?? {}
  Object.assign(opportunity, { managerId, managerName, managerOrgName })
}

export const managedOpportunities: RecordModule<ManagedOpportunity> = {
  ...OPPORTUNITIES,
  menu: MENU,
  page: 'html/opty/crm.opty.item.main',
  discussed: () => 'opty',
  list: {
    ...OPPORTUNITIES.list,
    // The stage is stored as a code, so getlov looks up its text for the end of the line.
    lines: (row) => [{ text: row.optyName, cut: true, end: [getlov(row.stage, 'OPTY_STAGE')] }, amountLine(row)],
  },
  fresh: () => freshOpportunity('新建', '0'),
  // Only this status locks the form. One that is 'Committed' can still be edited here, unlike in
  // the plain opportunity module.
  locked: ({ status }) => status === '已完成',
  rows: (form) => [
    { title: '基本信息', fold: 'open' },
    { kind: 'text', name: 'optyName', label: '商机名称', required: true, clearable: true },
    { kind: 'pick', name: 'accnt', label: '客户名称', required: true, placeholder: '请选择客户', pick: (opportunity) => chooseCustomer(opportunity, form) },
    { kind: 'lov', name: 'stage', label: '商机阶段', lovType: 'OPTY_STAGE', required: true, pickRequired: true },
    { kind: 'lov', name: 'source', label: '商机来源', lovType: 'OPTY_SOURCE' },
    { kind: 'show', name: 'status', label: '商机状态', lovType: 'OPTY_STATUS' },
    { kind: 'pick', name: 'managerName', label: '负责人', required: true, placeholder: '请选择负责人', pick: (opportunity) => chooseManager(opportunity, form) },
    { kind: 'show', name: 'managerOrgName', label: '所属组别' },
    { kind: 'number', name: 'amount', label: '预计销售金额', required: true },
    { kind: 'number', name: 'rate', label: '赢单率', required: true },
    { title: '更多信息', fold: 'open' },
    { kind: 'lov', name: 'optyGrade', label: '商机等级', lovType: 'OPTY_GRADE' },
    { kind: 'text', name: 'optyAddr', label: '商机地址' },
    { ...day, name: 'optyDt', label: '商机收集时间' },
    { kind: 'text', name: 'salesman', label: '销售人员' },
    { kind: 'text', name: 'businessScope', label: '业务范围' },
    { kind: 'lov', name: 'salesArea', label: '销售区域', lovType: 'SALES_AREA' },
    { kind: 'text', name: 'prodRequire', label: '产品需求' },
    { kind: 'text', name: 'deliverAddr', label: '交货地点' },
    { ...day, name: 'deadline', label: '跟进截至日期' },
    { kind: 'text', name: 'mainProd', label: '主推产品' },
    { kind: 'text', name: 'competitor', label: '竞争对手及产品' },
    { kind: 'lov', name: 'resultFactor', label: '赢/丢单原因', lovType: 'OPTY_RESULT_FACTOR', title: '成交/失单原因', pickRequired: true },
    { kind: 'textarea', name: 'resultReason', label: '赢/丢单说明', rowNum: 2 },
    { ...day, name: 'startDt', label: '预计成单日期' },
    { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
  ],
  checks: [
    { field: 'optyName', text: '请输入商机名称!' },
    { field: 'accnt', text: '请选择客户!' },
    { field: 'stage', text: '请选择商机阶段!' },
    { field: 'managerName', text: '请选择负责人!' },
    { field: 'amount', text: '请输入预计销售金额!' },
    { field: 'rate', text: '请输入成交概率!' },
  ],
  actions(form) {
    // With unchecked, an order can be generated while a checked field such as amount is still
    // empty. Submitting still goes through the checks above.
    const { add, generate, remove, submit, write, save } = actionsOf(form, MENU, { unchecked: true })
    // Taken out by name and listed again, so the order here doesn't depend on that of actionsOf.
    return [generate, write, add, remove, submit, save]
  },
  tabs: (form) => [{ name: '基本信息', iconValue: 'home', url: 'html/opty/crm.opty.item' }, TABS.followUps(form), TABS.activities(form), TABS.products, TABS.photos],
}
