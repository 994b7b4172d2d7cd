import { root } from '@/app/state'
import { cny } from '@/filters'
import type { Row } from '@/forms/row'
import { pickCustomer } from '@/pickers/customer'
import { pick } from '@/pickers/protocol'
import { CATEGORIES, grouped, isDomestic, isInternational, outsourced, textsOf, total, type Contract } from '@/records/contract'
import { REMOVE, SAVE, type ModuleForm, type RecordModule } from '@/records/module'
import { getId } from '@/services/ids'

const isLease = (contract: Contract) => isDomestic(contract) && contract.busType === '租赁'
const codeOf = (tab: unknown) => (tab === CATEGORIES.InternationalAgr.tab || tab === 'InternationalAgr' ? 'InternationalAgr' : 'DomesticAgr')

/** Whom the contract is with, what it came from, and who looks after it. */
const partners = ({ recordNavigator: stack }: ModuleForm<Contract>): Row<Contract>[] => [
  {
    kind: 'pick', name: 'acctName', label: '客户名称', required: true, placeholder: '请选择客户',
    async pick(contract) {
      const customer = await pickCustomer(contract, ['accntId', 'acctName'], stack, () => Object.assign(contract, { optyId: '', optyName: '', optyAddr: '' }))
      if (customer !== undefined) contract.acctLevel = customer?.acctLevel ?? ''
    },
  },
  { kind: 'show', name: 'acctLevel', label: '客户分级', visible: isDomestic },
  {
    kind: 'pick', name: 'optyName', label: '商机名称', placeholder: '请选择商机',
    async pick(contract) {
      const opportunity = await pick('opty.pick', stack, { currentSelectOpty: contract.optyId })
      if (opportunity === undefined) return
      const { id: optyId = '', optyName = '', optyAddr = '' } = opportunity ?? {}
      Object.assign(contract, { optyId, optyName, optyAddr })
    },
  },
  { kind: 'show', name: 'optyAddr', label: '商机地址' },
  {
    kind: 'pick', name: 'orgName', label: '所属区域', placeholder: '请选择区域',
    async pick(contract) {
      const org = await pick('org.pick', stack, { currentSelectOrgId: contract.orgId })
      if (org) Object.assign(contract, { orgId: org.id, orgName: org.orgName })
    },
  },
  {
    kind: 'pick', name: 'fstName', label: '业务员姓名', required: true, placeholder: '请选择业务员',
    async pick(contract) {
      const salesman = await pick('postn.emp.pick', stack, { currentSelectEmp: contract.postnId })
      if (salesman) Object.assign(contract, { postnId: salesman.id, fstName: salesman.name, empId: salesman.empId, empTel: salesman.tel ?? '' })
    },
  },
  { kind: 'show', name: 'empTel', label: '业务员电话' },
]

export const contracts: RecordModule<Contract> = {
  menu: 'agreement',
  record: 'agrItem',
  page: 'html/agreement/agrItem',
  list: {
    path: '/mobile/agreement/queryByExamplePage',
    searchModel: 'agreement',
    tabs: { texts: Object.values(CATEGORIES).map(({ tab }) => tab), param: 'agrCategory' },
    lines: (row) => [{ text: row.agrNumber, end: [row.fstName ?? ''] }, { text: cny(total(row)), tone: 'bad', end: [row.acctName ?? ''] }],
    create({ records, openNew }) {
      const agrCategory = codeOf(records.params.agrCategory)
      // The server knows the kinds by their texts and by their codes; a contract has the code.
      records.params.agrCategory = agrCategory
      openNew({ agrCategory })
    },
  },
  title: (contract) => textsOf(contract).title,
  discussed: (contract) => (isInternational(contract) ? 'agreement_intel' : 'agreement_chn'),
  fresh: () => ({ id: getId(), dataOperationType: 'new', agrCategory: 'DomesticAgr', orgId: root.user.org_id, orgName: root.user.org_name }),
  rows: (form) => [
    { title: '合同审批表具体信息' },
    { kind: 'text', name: 'agrNumber', label: '合同编号', required: true, clearable: true },
    { kind: 'lov', name: 'busType', label: '业务类型', lovType: 'AGR_BUSTYPE', pickRequired: true, visible: isDomestic },
    { kind: 'lov', name: 'agrType', label: '合同类型', lovType: 'AGR_TYPE', pickRequired: true, visible: isInternational },
    { kind: 'lov', name: 'prodProperties', label: '产品性质', lovType: 'AGR_PRODPRO', pickRequired: true, visible: isInternational },
    { kind: 'text', name: 'agrVersion', label: '合同版本', clearable: true },
    ...partners(form),
    { kind: 'textarea', name: 'agrAbstract', label: '合同摘要', rowNum: 3, visible: isInternational },
    { kind: 'date', name: 'leaseStrdate', label: '租赁开始日期', xday: true, visible: isLease },
    { kind: 'date', name: 'leaseEnddate', label: '租赁结束日期', xday: true, visible: isLease },
    { title: '外包金额明细', fold: 'open', visible: isDomestic },
    { kind: 'number', name: 'base', label: '基础' },
    { kind: 'number', name: 'floor', label: '地坪' },
    { kind: 'number', name: 'ceiling', label: '吊顶' },
    { kind: 'number', name: 'hydropower', label: '水电' },
    { kind: 'number', name: 'other', label: '其它' },
    { kind: 'number', name: 'transAmount', label: '吊装运输金额' },
    { kind: 'number', name: 'materialsAmount', label: '配套材料金额' },
    { kind: 'show', label: '外包金额合计', as: (contract) => grouped(outsourced(contract)) },
    { kind: 'show', label: '总金额合计', as: (contract) => grouped(total(contract)) },
  ],
  checks: [
    { field: 'agrNumber', text: '请输入合同编号!' },
    { field: 'acctName', wrong: ({ accntId }) => !accntId, text: '请选择客户!' },
    { field: 'fstName', wrong: ({ postnId }) => !postnId, text: '请选择业务员!' },
  ],
  save: { ...SAVE, path: '/mobile/agreement/upsert' },
  remove: { ...REMOVE, path: '/mobile/agreement/deleteById' },
}
