/*
 * Serves what is kept about an account, such as addresses, stock, targets and billing titles, and
 * lets dealers and stores of the tenant edition be saved, submitted and deleted. The stored type
 * of an account picks its rules; for tenants `complete` fills and judges the row, both on a plain
 * save and when `commit` submits it. Addresses and tenant accounts may arrive in either order:
 * `claimMain` links them if the account is there already, `complete` if the address came first.
 */
import { submitForApproval } from '../../approvals.ts'
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { follows, madeBoth, mayChange, OF_ACCOUNT } from '../../rights.ts'
import { save } from '../../saving.ts'
import { accountOwner } from '../../scope.ts'
import { reaches, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'
import { change } from '../../versions.ts'
import { checkUnused, CUSTOMER_RECORD, isCustomer, REGISTERED } from './customers.ts'

/**
 * For records that name their account in `accntId`: the right to them follows from the right to
 * that account.
 */
const OF_DEALER = follows('account', 'accntId', accountOwner)
/**
 * Reading is tied to the right to change: the lists using this show just those rows that the user
 * could also edit through their account.
 */
const where = (row: Row, call: Call) => mayChange(row, OF_ACCOUNT, call)

/** An address in its parts: most are kept as one text. */
function inParts(row: Row): Row {
  // 江苏省南京市鼓楼区湖南路1号 gives 江苏省, 南京市, 鼓楼区 and 湖南路1号. The province may be missing, the city and
  // district may not; a text that does not fit leaves the parts undefined.
  const [, province, city, district, addr] = /^(.+?省)?(.+?市)(.+?[区县市])(.*)$/.exec(String(row.detailAddress ?? '')) ?? []
  // The row is spread after the parts, so fields that it has itself win. `addr` is cut from the
  // text just for a row without a province; otherwise the stored one stays, and it also serves
  // when the text could not be split.
  return { province, city, district, ...row, addr: row.province ? row.addr : (addr ?? row.addr), mainFlag: row.isDefault }
}

/** What a dealer's warehouse or van has. */
export function warehouseStock(call: Call): Row[] {
  const { headId } = call.params
  const warehouse = call.store.get('carInfo', headId)
  // An unknown warehouse and a forbidden one get the same answer, so the reply does not give away
  // which ids exist.
  if (!warehouse || !where(warehouse, call)) return refuse('该仓库不存在或无权查看')
  return call.store.list('carStock').filter((row) => row.headId === headId).map((row) => ({
    ...row, beforeStockBigUnit: row.maxUnitNum, maxUnitName: row.maxUnit, beforeStockMinUnit: row.minUnitNum, minUnitName: row.minUnit,
    userName: warehouse.ownerName ?? warehouse.acctName, lastUpdated: row.lastUpdated ?? warehouse.created,
  }))
}

const TENANT = ['DEALER1', 'STORE']
const PARENT = { kind: 'account' as const, scope: accountOwner }
const isTenant = ({ acctType }: Row) => TENANT.includes(String(acctType))
/**
 * Goes by the parent's id alone, so it also finds stores whose dealer has not been saved yet.
 */
const storesOf = (id: unknown, { store }: Call) => store.list('account').filter((row) => row.acctType === 'STORE' && row.acctParentId === id)

/** Type and status are the server's to give, and what is being approved stays as it is. */
function complete(row: Row, { store }: Call, old?: Row): void {
  // The stored type counts before the sent one, so an account cannot be turned into a tenant, or a
  // dealer into a store, by sending another `acctType`.
  if (!isTenant(old ?? row)) refuse('无权修改该客户')
  if (old?.acctStatus === 'BA') refuse('正在审批中！')
  const isDealer = (old ?? row).acctType === 'DEALER1'
  // Overwrites what was sent. A new store sent as NORMAL becomes Application and a new dealer
  // Prospect, while an existing account keeps its stored status.
  Object.assign(row, { acctType: isDealer ? 'DEALER1' : 'STORE', acctStatus: old?.acctStatus ?? (isDealer ? 'Prospect' : 'Application') })
  // A new dealer's stores may come before he does.
  const parent = row.acctParentId ? store.get('account', row.acctParentId)?.acctType ?? 'DEALER1' : undefined
  // `parent` is undefined without a parent id, DEALER1 for an id that is not stored yet, and
  // otherwise the type of the account found. A store under an ordinary customer therefore fails
  // here.
  if (!isDealer && parent !== 'DEALER1') refuse('请选择所属经销商')
  // The number to call is the account's own, or that of the contact who was chosen for a store.
  if (isDealer || !row.contactId) row.mobilePhone = row.mobilePhone1 ?? ''
  // A new dealer's registered address may have come before him.
  row.mainAddrId ??= store.find('acctAddress', ({ acctId, isDefault }) => acctId === row.id && isDefault === 'Y')?.id ?? ''
}

const TENANT_RECORD = { ...PARENT, choosesOrg: true as const, check: complete }

function commit(call: Call): Row {
  const { store, user, body } = call
  if (user.postnType !== 'Regional Manager') refuse('您没有提交审核权限！')
  return store.transaction(() => {
    // Saving first keeps the changes sent along and runs `complete`, which refuses an account
    // already in approval. The row that comes back carries the stored status, not the one in the
    // body, so the test below can rely on it.
    const row = save(body, TENANT_RECORD, call)
    if (!['Prospect', 'Application'].includes(String(row.acctStatus))) refuse('该状态不能提交审核')
    const isStore = row.acctType === 'STORE'
    submitForApproval(isStore ? 'partnerStore' : 'dealer', `${isStore ? '门店' : '经销商'}审核：${String(row.acctName)}`, row.id, call)
    // Written straight to the store: another `save` would run `complete`, which puts the old
    // status back. It is the last step of the transaction, after the approval has been made.
    return store.update('account', row.id, { acctStatus: 'BA' })!
  })
}

/** The addresses of a new customer may arrive after he was handed on. */
const ofNewCustomer = (row: Row, call: Call): boolean => mayChange(row, OF_ACCOUNT, call) || madeBoth(call.store.get('account', row.acctId), row, call)

/** Whether an address is a dealer's main one is chosen with it. Other accounts keep the one that they have. */
function claimMain({ id, acctId, isDefault, addrType }: Row, call: Call): void {
  // An address may come before its account. Nothing is claimed then; `complete` finds a tenant's
  // default address when the account is saved.
  const account = call.store.get('account', acctId)
  if (!account) return
  // Writes just when the main address really changes, so saving the same address again makes no
  // new change to the account.
  const claim = (mainAddrId: string) => void (mainAddrId !== account.mainAddrId && change('account', account.id, { mainAddrId }, call))
  const isMain = isDefault === 'Y' || (isCustomer(account) && addrType === REGISTERED)
  // A tenant's new default address replaces the earlier one. For other accounts a default address,
  // or a customer's registered one, merely fills an empty place. Unmarking a tenant's main address
  // leaves him with none, while unmarking some other address changes nothing.
  if (isMain && (isTenant(account) || !account.mainAddrId)) claim(id)
  else if (isTenant(account) && isDefault === 'N' && account.mainAddrId === id) claim('')
}

export const dealers: Family = (api) => {
  api.list(['/qz/acctAddr/queryByExamplePage', '/qz/kaAcctAddr/queryByExamplePage'], { kind: 'acctAddress', match: ['acctId'], where, sort: 'id', map: inParts })
  api.list('/qz/stock/queryByExamplePage', { kind: 'carInfo', match: ['acctId'], where, sort: 'id' })
  api.list('/qz/target/queryByExamplePage', { kind: 'target', match: ['acctId'], where, sort: '-period' })

  // The tenant edition's own dealers and their stores.
  const ofType = (acctType: string): Selection => ({
    ...PARENT, match: ['acctParentId'], search: ['acctName', 'acctCode', 'address', 'acctAgencyName'], where: (row) => row.acctType === acctType,
  })
  api.list('/mobile/account/queryDealerList', ofType('DEALER1'))
  api.list('/mobile/account/queryStoreList', ofType('STORE'))
  // All that he has, whatever status is asked for: the figure stands for them beside the list.
  api.get('/mobile/account/querySubAccntCount', (call) => beside({ total: storesOf(call.params.acctParentId, call).filter(reaches(accountOwner, call)).length }))
  // Looks at the stored account first and at the sent row just for a new one. Types that are
  // neither customer nor tenant fall to the customer rules, whose check refuses them.
  api.each('/mobile/account/upsert', (row, call) => save(row, isTenant(call.store.get('account', row.id) ?? row) ? TENANT_RECORD : CUSTOMER_RECORD, call))
  api.post('/mobile/account/commitAccount', commit)
  api.remove('/mobile/account/deleteById', {
    ...PARENT,
    // Customers are held back by open business, dealers by their stores. The customer branch must
    // return first, because a customer is no tenant and would be refused by the next line.
    check(row, call) {
      if (isCustomer(row)) return checkUnused(row, call)
      if (!isTenant(row)) refuse('无权删除该客户')
      if (storesOf(row.id, call).length) refuse('该经销商还有门店，不能删除')
    },
  })

  api.list('/mobile/accntContact/queryContactList', { kind: 'contact', filters: { accntId: 'acctId', effectiveFlag: 'isEffective' }, where })

  const addresses = { kind: 'acctAddress' as const, scope: OF_ACCOUNT }
  api.list('/mobile/accntAddress/queryAdressList', { kind: 'acctAddress', filters: { accntId: 'acctId' }, where, map: inParts })
  // The scope is wider than for deleting, so that a new customer's addresses still get in after he
  // was handed on. `claimMain` runs after the save, when the address is there to be pointed to.
  api.save('/mobile/accntAddress/upsert', {
    ...addresses, scope: ofNewCustomer, after: claimMain,
    // The whole text is rebuilt from its parts at each save, replacing any `detailAddress` sent.
    // Missing parts count as empty, so 江苏省, 南京市 and 鼓楼区 without a street give 江苏省南京市鼓楼区.
    check: (row) => void (row.detailAddress = [row.province, row.city, row.district, row.addr].join('')),
  })
  api.remove('/mobile/accntAddress/deleteById', addresses)

  const ofDealer = { match: ['accntId', 'type'], where: (row: Row, call: Call) => mayChange(row, OF_DEALER, call) }
  api.list('/mobile/accntBillInfo/queryBillInfoList', { kind: 'billTitle', ...ofDealer })
  api.list('/mobile/dealerAccount/queryByExamplePage', { kind: 'deposit', ...ofDealer })
  // Path and kind differ in name, so they are listed in pairs; `as const` keeps the kinds as exact
  // literals for the type checker.
  for (const [path, kind] of [['accntBillInfo', 'billTitle'], ['dealerAccount', 'deposit']] as const) {
    api.save(`/mobile/${path}/upsert`, { kind, scope: OF_DEALER })
    api.remove(`/mobile/${path}/deleteById`, { kind, scope: OF_DEALER })
  }
  for (const [path, kind] of [['storeDesign', 'storeDesign'], ['storeInspect', 'storeInspection']] as const) {
    api.list(`/mobile/${path}/queryByExamplePage`, { kind, match: ['acctId'], where })
    api.save(`/mobile/${path}/upsert`, { kind, scope: OF_ACCOUNT })
    api.remove(`/mobile/${path}/deleteById`, { kind, scope: OF_ACCOUNT })
  }
}
