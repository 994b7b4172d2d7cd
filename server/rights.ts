import type { Call } from './call.ts'
import type { Kind } from './kinds.ts'
import { accountOwner, once, type Ownership, type User } from './scope.ts'
import { reaches } from './selection.ts'
import type { Row } from './store.ts'

/**
 * Who may change and delete records of a kind: everybody in whose reach they are, or whoever passes a test.
 * Where nothing is said, only the user who made them.
 */
export type Rights = true | Ownership | ((row: Row, call: Call) => boolean) | undefined

export function mayChange(row: Row, rights: Rights, call: Call): boolean {
  if (typeof rights === 'function') return rights(row, call)
  return rights ? reaches(rights, call)(row) : row.createdBy === call.user.id
}

/** Whether the user's menu offers a module. */
export const hasModule = ({ list }: User, module: string): boolean => (list as Row[]).some(({ code }) => code === module)

/** The rights of what belongs to another record, which `field` names: those of that one. Without it, the maker's. */
export const follows = (kind: Kind, field: string, rights: Rights) => (row: Row, call: Call) => {
  const other = call.store.get(kind, row[field])
  return other ? mayChange(other, rights, call) : mayChange(row, undefined, call)
}

/** Whoever has made a record and another that belongs to it goes on with that one, also where the first is a colleague's by now. */
export const madeBoth = (record: Row | undefined, part: Row, { user }: Call): boolean => record?.createdBy === user.id && part.createdBy === user.id

/** Whoever sees an account sees what belongs to it, and changes it. */
export const OF_ACCOUNT = follows('account', 'acctId', accountOwner)

/** The customers with whom the user has to do by an opportunity, whoever looks after them. */
const prospects = (call: Call) =>
  once(call.user, prospects, () => new Set(call.store.list('opty').filter(reaches(true, call)).map(({ accntId }) => accntId)))

/** Whoever sees an account orders for it, and so does whoever was given an opportunity with it. */
export const mayOrderFor = (account: Row, call: Call): boolean => reaches(accountOwner, call)(account) || prospects(call).has(account.id)

/** The price lists by which the user and the accounts that he sees buy and sell. */
const usedPriceLists = (call: Call) =>
  once(call.user, usedPriceLists, () => {
    const { store, user } = call
    const accounts = store.list('account').filter(reaches(accountOwner, call))
    const named = [user, ...accounts, ...store.list('acctAddress').filter((row) => OF_ACCOUNT(row, call))].map(({ priceListId }) => priceListId)
    return new Set([...named, user.salePriceListId])
  })

/** A price list that is no account's own is everybody's. */
export const mayUsePriceList = ({ id, accntId }: Row, call: Call): boolean => {
  const account = call.store.get('account', accntId)
  return !accntId || usedPriceLists(call).has(id) || Boolean(account && reaches(accountOwner, call)(account))
}
