import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import type { SaveOptions } from '../../saving.ts'
import { accountOwner } from '../../scope.ts'
import { page, select, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { treeOf } from '../../tree.ts'

const CUSTOMER = '普通客户'
/** The type of a customer's main address. */
export const REGISTERED = '注册地址'
export const isCustomer = ({ acctType }: Row) => acctType === CUSTOMER

/** Phones name some statuses by other words. */
const STATUSES: Record<string, string> = { 正常: 'NORMAL', POTENTIAL: 'Prospect' }

const holderOf = (postnId: unknown, { store }: Call) => store.find('emp', ({ postns }) => postns[0] === postnId)

/** Whom a customer belongs to follows from the position that looks after him. */
function completeCustomer(row: Row, call: Call, old?: Row): void {
  const { store } = call
  if (!isCustomer(old ?? { ...row, acctType: row.acctType || CUSTOMER })) refuse('无权修改该客户')
  if (!row.acctName) refuse('请填写客户名称')
  const postn = store.get('postn', row.postnId) ?? refuse('请选择销售人员')
  const org = store.get('org', postn.orgId)!
  const holder = holderOf(postn.id, call)
  // A lead has other names for these. An emptied field stays empty.
  const contact = row.contactName1 ?? row.contactName ?? ''
  const phone = row.mobilePhone1 ?? row.mobilePhone ?? ''
  Object.assign(row, {
    acctType: CUSTOMER, acctCode: row.acctCode || row.id, acctStatus: entry(STATUSES, row.acctStatus) ?? row.acctStatus,
    contactName1: contact, fstContactName: contact, mobilePhone1: phone, mobilePhone: phone, fstContactPhone: phone,
    orgId: org.id, orgName: org.name, postn: postn.postnName, firstName: holder?.name ?? '', empId: holder?.id ?? row.createdBy,
    primaryPostnId: postn.id, primaryOrgId: org.id, primaryOrgName: org.name, primaryPostnEmpName: holder?.name ?? '',
  })
  // A new customer's registered address may have come before him.
  row.mainAddrId ||= store.find('acctAddress', ({ acctId, addrType }) => acctId === row.id && addrType === REGISTERED)?.id ?? ''
}

/** Whoever looks after a customer may hand him on to a colleague. */
export const CUSTOMER_RECORD = { kind: 'account', scope: accountOwner, isHandedOn: true, status: 'acctStatus', check: completeCustomer } satisfies SaveOptions

/** The phone asks again where an answer was lost: the customer that a lead has become already is not made twice. */
export const madeBefore = ({ acctName, mobilePhone, address }: Row, { store, user }: Call) =>
  store.find('account', (row) =>
    isCustomer(row) && row.createdBy === user.id && row.acctName === acctName && row.mobilePhone === mobilePhone && row.address === address)

export function checkUnused(row: Row, { store }: Call): void {
  if (store.find('opty', ({ accntId }) => accntId === row.id)) refuse('该客户还有商机，不能删除')
}

/** Who looks after a lead, for the opportunity that may come of it. */
const withHolder = (row: Row, call: Call) => {
  const holder = holderOf(row.postnId, call)
  return { ...row, postnUserId: holder?.id, postnUserName: row.postnUserName ?? holder?.name, orgName: row.orgName ?? call.store.get('org', row.orgId)?.name }
}

/** Customers, leads that may become some, and what is planned with them. */
export const customers: Family = (api) => {
  const account = { kind: 'account' as const, scope: accountOwner }
  const search = ['acctName', 'acctCode', 'address', 'fstContactName', 'fstContactPhone']
  api.list('/mobile/account/queryByExamplePage', { ...account, search, where: isCustomer })
  api.get('/mobile/account/treelist', (call) => treeOf(call.params.id, { ...account, above: 'acctParentId', shows: ['acctName', 'fstContactName'] }, call))

  const clue = { kind: 'clue' as const, scope: true as const }
  api.list('/mobile/clue/queryByExamplePage', { ...clue, search: ['name', 'companyName', 'contactName', 'mobilePhone'], map: withHolder })
  api.save('/mobile/clue/clueInsertOrUpdate', {
    ...clue, isHandedOn: true, check: (row) => void ((row.name && row.companyName) || refuse('请填写线索名称和公司名称')),
  })
  api.remove('/mobile/clue/deleteById', clue)

  const activity = { kind: 'activity' as const, scope: true as const }
  const planned: Selection = {
    ...activity, match: ['optyId', 'accntId'], search: ['description', 'accntName', 'contactsName'],
    filters: { status: (row, status) => status === '全部' || row.status === status },
    map: (row, { store }) => ({ ...row, ...(row.optyId ? { optyName: store.get('opty', row.optyId)?.optyName } : {}) }),
  }
  // What is still to be done: the next comes first.
  api.get('/mobile/activity/queryActivityList', (call) =>
    page(select({ ...planned, sort: call.params.status === '未开始' ? 'planStartDt' : '-planStartDt' }, call), planned, call))
  api.save('/mobile/activity/upsert', { ...activity, check: (row) => void (row.description || refuse('请填写活动内容')) })
  api.remove('/mobile/activity/deleteById', activity)
}
