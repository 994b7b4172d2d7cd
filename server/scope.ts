import type { Row, Store } from './store.ts'

/** The signed-in user as every request sees him: taken from the session, never from parameters. */
export interface User extends Row {
  login: string
  name: string
  postn_id: string
  org_id: string
  systemrole: string
  appId: string
  emp_type: string
  /** A dealer-side user's own dealer. */
  acctId?: string
  dmsSecurityMoudle?: string
}

/** A person as he is stored; his position tells the rest. */
export interface Employee extends Row {
  login: string
  name: string
  /** Initials of the name, by which it is looked up. */
  enu: string
  phone: string
  appId: string
  emp_type: string
  /** The positions he may work in; the first is his main one. */
  postns: string[]
  menu: string
  password: string
}

export interface Position extends Row {
  postnName: string
  orgId: string
  parentId: string
}

/** The fields that tell to whom a record belongs; the defaults suit most kinds. */
export interface Ownership {
  postn?: string
  /** Holds a further position to which the record belongs as well. */
  otherPostn?: string
  org?: string
  /** Fields any of which may hold the dealer; new records get him in the first. */
  dealer?: string[]
}

/** A dealer-side user sees his own dealer and its outlets. */
export const accountOwner = { dealer: ['acctParentId', 'id'] }

const WIDTH = ['my', 'team', 'org', 'subOrg', 'all']

const WIDEST: Record<string, string> = {
  SalesManager: 'subOrg',
  ServiceManager: 'subOrg',
  Boss: 'all',
  Sys: 'all',
}

/** The asked scope as far as the role permits it; without one, all that it permits. */
function permitted(user: User, asked: string): string {
  const widest = WIDEST[user.systemrole] ?? 'team'
  const wanted = WIDTH.indexOf(asked)
  return wanted >= 0 && wanted < WIDTH.indexOf(widest) ? asked : widest
}

/** An organisation with all those below it. */
export function orgsBelow(store: Store, orgId: string): Set<string> {
  const found = new Set([orgId])
  // A set's iteration also reaches what is added on the way.
  for (const id of found) {
    for (const org of store.list('org')) if (org.parentId === id) found.add(org.id)
  }
  return found
}

/** An organisation and those above it, the nearest first. */
export function orgsAbove(store: Store, orgId: unknown): Row[] {
  const org = store.get('org', orgId)
  return org ? [org, ...orgsAbove(store, org.parentId)] : []
}

const DEALER = ['dealerId', 'acctId']

/** The fields that make a new record the user's own. */
export function claim(user: User, { postn = 'postnId', org = 'orgId', dealer = DEALER }: Ownership = {}): object {
  return { [postn]: user.postn_id, [org]: user.org_id, ...(user.acctId && { [dealer[0]!]: user.acctId }) }
}

/** What was worked out in a request. Its user is a record of its own, so that all of it ends with the request. */
const workedOut = new WeakMap<User, Map<unknown, unknown>>()

/** Works something out once for a request, however many records ask for it. */
export function once<T>(user: User, about: unknown, work: () => T): T {
  let known = workedOut.get(user)
  if (!known) workedOut.set(user, (known = new Map()))
  if (!known.has(about)) known.set(about, work())
  return known.get(about) as T
}

type Test = (row: Row) => boolean

const ANYBODY: Ownership = {}

/** A test that tells which records the user may see under a scope. */
export function inScope(store: Store, user: User, asked: string, owner = ANYBODY): Test {
  const tests = once(user, owner, () => new Map<string, Test>())
  const known = tests.get(asked) ?? scopeTest(store, user, asked, owner)
  tests.set(asked, known)
  return known
}

function scopeTest(store: Store, user: User, asked: string, owner: Ownership): Test {
  const { postn = 'postnId', otherPostn, org = 'orgId', dealer = DEALER } = owner
  const mine = (row: Row) =>
    (row[postn] ? row[postn] === user.postn_id : row.createdBy === user.id) || (otherPostn !== undefined && row[otherPostn] === user.postn_id)

  if (user.emp_type === 'OUTER_EMP') {
    const ofDealer = (row: Row) => dealer.some((field) => row[field] === user.acctId)
    const onlyMine = asked === 'my' && user.dmsSecurityMoudle !== 'Dealer'
    return onlyMine ? (row) => ofDealer(row) && mine(row) : ofDealer
  }

  switch (permitted(user, asked)) {
    case 'all':
      return () => true
    case 'subOrg': {
      const orgs = orgsBelow(store, user.org_id)
      return (row) => mine(row) || orgs.has(String(row[org]))
    }
    case 'org':
      return (row) => mine(row) || row[org] === user.org_id
    case 'team': {
      const below = new Set(store.list('postn').filter((p) => p.parentId === user.postn_id).map((p) => p.id))
      const member = (row: Row) => Array.isArray(row.teamPostnIds) && row.teamPostnIds.includes(user.postn_id)
      return (row) => mine(row) || below.has(String(row[postn])) || member(row)
    }
    default:
      return mine
  }
}
