import type { Call } from './call.ts'
import { refuse } from './envelope.ts'
import type { Kind } from './kinds.ts'
import { mayChange, mayOrderFor, mayUsePriceList, OF_ACCOUNT, type Rights } from './rights.ts'
import { accountOwner, inScope, once, orgsAbove, orgsBelow } from './scope.ts'
import { reaches } from './selection.ts'
import { positionsOf } from './session.ts'
import type { Row } from './store.ts'
import { OF_DEALER } from './vanStock.ts'

// A record that names others takes part in what is theirs: their lists, their sums, their goods. So it may name
// only those whom its user has to do with.

/** Who supplies the outlets that the user knows is known to him too. */
const suppliers = (call: Call) =>
  once(call.user, suppliers, () => new Set(call.store.list('account').filter(reaches(accountOwner, call)).map(({ acctParentId }) => acctParentId)))

/** The organisations above and below the user's own. */
const line = ({ store, user }: Call) =>
  once(user, line, () => new Set([...orgsBelow(store, user.org_id), ...orgsAbove(store, user.org_id).map(({ id }) => id)]))

/** A position stands for itself, and belongs to its organisation. */
const POSITION = { postn: 'id', org: 'orgId' }

/** What can be named: how users call it, and who may name it beside whoever has made it. */
const NAMED = {
  account: ['客户', (row, call) => mayOrderFor(row, call) || suppliers(call).has(row.id)],
  acctAddress: ['地址', OF_ACCOUNT],
  contact: ['联系人', OF_ACCOUNT],
  opty: ['商机', true],
  clue: ['线索', true],
  quote: ['报价单', true],
  carInfo: ['仓库', OF_DEALER],
  priceList: ['价目表', mayUsePriceList],
  org: ['组织', ({ id }, call) => line(call).has(id)],
  postn: ['职位', (row, { store, user }) => positionsOf(store.get('emp', user.id)).includes(row.id) || inScope(store, user, '', POSITION)(row)],
} satisfies Partial<Record<Kind, [name: string, rights: Rights]>>

/** The fields that name a record, of whatever kind they are. */
const FIELDS: Record<string, keyof typeof NAMED> = {
  acctId: 'account', accntId: 'account', accntID: 'account', acctParentId: 'account', dealerId: 'account', dotId: 'account', storeId: 'account',
  mainAddrId: 'acctAddress', contactId: 'contact', parContactId: 'contact', optyId: 'opty', clueId: 'clue', quoteId: 'quote', priceListId: 'priceList',
  repertoryId: 'carInfo', carId: 'carInfo', warehouseId: 'carInfo', inWarehouseId: 'carInfo', outWarehouseId: 'carInfo',
  orgId: 'org', ownerOrgId: 'org', postnId: 'postn', ownerPostnId: 'postn', postId: 'postn', teamPostnIds: 'postn',
}

/** Where people and organisations are the user's free choice. Whose the record is, other fields tell. */
const CHOSEN: Partial<Record<Kind, string[]>> = { coachingParticipant: ['postnId', 'orgId'], freezerCheck: ['postnId', 'orgId'] }

/** What is handed on may go to anybody of the firm. */
const isColleague = ({ id }: Row, { store }: Call) => Boolean(store.find('emp', ({ emp_type, postns }) => emp_type === 'INNER_EMP' && postns.includes(id)))

export interface Choices {
  /** May be handed on to any colleague, by his position. */
  isHandedOn?: true
  /** May belong to any organisation of the firm, whoever it is handed on to. */
  choosesOrg?: true
}

const idsIn = (value: unknown): unknown[] => [value ?? []].flat(Infinity)

/** Refuses what names a record of strangers. What it named before it keeps, and a record may come before those that it names. */
export function refuseForeign(kind: Kind, sent: Row, old: Row | undefined, call: Call, { isHandedOn, choosesOrg }: Choices = {}): void {
  const chosen = [...(CHOSEN[kind] ?? []), ...(isHandedOn || choosesOrg ? ['orgId'] : [])]
  for (const [field, named] of Object.entries(FIELDS)) {
    if (!sent[field] || sent[field] === old?.[field] || chosen.includes(field)) continue
    const before = idsIn(old?.[field])
    const [name, rights]: [string, Rights] = NAMED[named]
    const mayName = isHandedOn && field === 'postnId' ? isColleague : rights
    for (const id of idsIn(sent[field])) {
      const row = before.includes(id) ? undefined : call.store.get(named, id)
      if (row && row.createdBy !== call.user.id && !mayChange(row, mayName, call)) refuse(`无权使用所选的${name}`)
    }
  }
}
