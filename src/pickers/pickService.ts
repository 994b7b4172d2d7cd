/*
 * Opens pickers on the home page's stack, with each call tied to the event that carries its
 * answer. The calls go through `open` to `openPicker`, which writes the inputs into the shared
 * `root`, notes event and stack there and pushes the page. They return nothing: the answer arrives
 * later at whoever listens for the event, so the listener must be in place by then. Since the
 * inputs live in `root`, a later call that uses the same field overwrites it.
 */
import { deepCopy } from '@/app/helpers'
import type { Handed } from '@/app/pages'
import { homepageNavigator } from '@/navigation/container'
import type { Account } from '@/services/account'
import { openPicker, type AnswerEvent, type Choice, type Id, type NearbyQuery, type Pickers, type WarehouseQuery } from './protocol'
import type * as Rows from './rows'

/**
 * The payloads must be wide enough for the picker's answer: `AnswerEvent` lets an event through
 * only if the answer type fits it. Take `null` away from `pickAccount` and the call for
 * `accnt.pick` no longer compiles, because that picker can answer null.
 */
declare module '@/app/events' {
  interface AppEvents {
    pickAccount: Rows.AccountRow | null
    accntSelectParAccnt: Rows.AccountRow | null
    pickContact: Rows.ContactRow | null
    pickParentContact: Rows.ContactRow | null
    pickEmployee: Rows.EmployeeRow | null
    pickPostnEmployee: Rows.PostnRow
    pickVisitEmployee: Rows.VisitEmployeeRow | null
    pickProduct: Rows.ProductRow | null
    pickDealer: Rows.DealerRow
    pickWarehouse: Rows.CarRow | null
    pickOrg: Rows.OrgRow
    pickTeamList: Rows.TeamMemberRow[]
    pickPrice: Rows.PriceListRow
    pickOrder: Rows.QuantityRow[]
    pickOrderType: Rows.OrderTypeRow | null
    pickOrderTypeBig: Rows.BigClassRow | null
    pickOrderTypeSmall: Rows.SmallClassRow | null
  }
}

/**
 * `P` ties the arguments together, so a wrong event, a missing input or the wrong page data fails
 * at compile time. `data` is a rest parameter so that pages without data are opened without a
 * further argument.
 */
const open = <P extends keyof Pickers>(
  page: P,
  event: AnswerEvent<Pickers[P]['answer']>,
  inputs: Pickers[P]['inputs'],
  ...data: Handed<Pickers[P]['data']>
) => openPicker(page, event, homepageNavigator, inputs, ...data)

/**
 * `contact.pick` demands all three fields. Both contact calls build them here and so differ only
 * in their event.
 */
const contacts = (accntId: Id, contactId: Id) => ({
  ContactCurrentSelectAccntId: accntId,
  currentSelectContact: contactId,
  ContactPickRequired: true,
})

/** The commonest pickers, each opened over the whole screen by one call. Unless told, the event bears the call's name. */
export const pickService = {
  pickAccount: (accntId: Id) => open('accnt.pick', 'pickAccount', { currentSelectAccnt: accntId }),
  /** Answers as `accntSelectParAccnt`. */
  pickParentAccount: (parentId: Id, accntId: Id) =>
    open('accnt.pick', 'accntSelectParAccnt', { currentSelectAccnt: parentId, currentId: accntId }),
  pickContact: (accntId: Id, contactId: Id) => open('contact.pick', 'pickContact', contacts(accntId, contactId)),
  pickParentContact: (accntId: Id, contactId: Id) => open('contact.pick', 'pickParentContact', contacts(accntId, contactId)),
  pickEmployee: (empId: Id) => open('employee.pick', 'pickEmployee', { currentSelectEmp: empId }),
  // `postnId` goes into `currentSelectEmp`, the same field that the two employee calls fill.
  pickPostnEmployee: (postnId: Id) => open('postn.emp.pick', 'pickPostnEmployee', { currentSelectEmp: postnId }),
  pickVisitEmployee: (empId: Id, params: Record<string, unknown>) =>
    open('visit.emp.pick', 'pickVisitEmployee', { currentSelectEmp: empId, currentParams: params }),
  pickProduct: (prodId: Id) => open('product.pick', 'pickProduct', { currentSelectProd: prodId }),
  /** Marks the dealer in `currentSelectDealer`. */
  pickDealer: (acctType = '', name = '经销商') => open('dealer.pick', 'pickDealer', { pickDealerListName: name }, { acctType }),
  // `params` is handed on as the caller's own object, whereas `selectPick` and `selectNearDotPick`
  // pass deep copies.
  pickWarehouse: (params: WarehouseQuery) => open('warehouse.pick', 'pickWarehouse', { pickParams: params }),
  pickOrg: (orgId: Id) => open('org.pick', 'pickOrg', { currentSelectOrgId: orgId }),
  pickTeamList: () => open('team.list.multi.pick', 'pickTeamList', {}),
  // The id marks no row here: the price list picker sends it to the server as `acctId`.
  pickPrice: (accntId: Id) => open('price.table.pick', 'pickPrice', { currentSelectAccntId: accntId }),
  pickOrder: (accntId: Id) => open('order.pick', 'pickOrder', { currentSelectAccntId: accntId }),
  pickOrderType: (code: Id) => open('order.type.pick', 'pickOrderType', { currentSelectOrderType: code }),
  pickOrderTypeBig: (code: Id) => open('order.type.big.pick', 'pickOrderTypeBig', { currentSelectOrderTypeBig: code }),
  // The big class travels as page data, not through `root`. That data is typed as a string, so
  // null and undefined become an empty one.
  pickOrderTypeSmall: (code: Id, bigClass: Id) =>
    open('order.type.small.pick', 'pickOrderTypeSmall', { currentSelectOrderTypeSmall: code }, { descLogisBill: bigClass ?? '' }),

  /** A choice from the caller's own list. */
  selectPick: (value: Id, choices: Choice[], event: AnswerEvent<Choice | null>, title = '请选择') =>
    open('select.pick', event, {
      selectPickVal: value,
      selectPickArr: deepCopy(choices),
      pickTitle: title,
      pickRequired: false,
    }),
  /** Outlets on a map, around a position. Going back answers null. */
  selectNearDotPick: (query: NearbyQuery, event: AnswerEvent<Account | null>) =>
    open('dot.near', event, { queryDotParams: deepCopy(query) }),
}
