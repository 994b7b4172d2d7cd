import { onScopeDispose } from 'vue'
import { emit, type AppEvents } from '@/app/events'
import type { Handed, PagePath, Pages } from '@/app/pages'
import { whenLeft, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Account } from '@/services/account'
import type { Lov } from '@/services/lov'
import type * as Rows from './rows'

/** The row that is marked when a picker opens; none marks "不选择" where the picker offers it. */
export type Id = string | null | undefined

/** Which warehouses are offered. */
export interface WarehouseQuery {
  /** The dealer's account. */
  id: string
  inventoryType: string
  status?: string
}

/** Where outlets are looked for; the map writes its centre and radius back. */
export interface NearbyQuery {
  security?: string
  acctType?: string
  myLongitude: number | string
  myLatitude: number | string
  distance?: number | string
  address?: string
  country?: string
  province?: string
  city?: string
  district?: string
}

declare module '@/app/state' {
  interface Shared {
    /** The event by which the picker that opens next answers, and the stack it lies on. */
    selectType: keyof AppEvents | undefined
    pickNavigator: PageStack
    /** What a row is chosen for, where that decides which are offered; else the event tells. */
    pickPurpose: string | undefined

    currentSelectAccnt: Id
    /** The record being edited, which can't be chosen as its own parent. */
    currentId: Id
    currentSelectAccntList: { acctNo: string; lineNo?: number | string }[]
    currentSelectDot: Id
    currentSelectCar: Id
    currentSelectDealer: Id
    pickDealerListName: string
    currentSelectwarehouse: Id
    pickParams: WarehouseQuery
    queryDotParams: NearbyQuery

    currentSelectProdModel: Id
    currentSelectProd: Id
    currentSelectProdList: { prodId: string; qty: number | string }[] | undefined
    pickListParamAccountId: Id
    currentSelectAccntId: Id
    currentSelectDealerId: Id
    currentSelectOrderType: Id
    currentSelectOrderTypeBig: Id
    currentSelectOrderTypeSmall: Id

    currentSelectOpty: Id
    /** A project's name. */
    currentSelectProj: Id
    /** An employee's id. */
    currentSelectProjTeam: Id
    pickParam: { projId: string }
    currentSelectBankOpty: Id

    ContactCurrentSelectAccntId: Id
    currentSelectContact: Id
    ContactPickRequired: boolean
    currentSelectEmp: Id
    currentSelectEmpList: { empId: string }[]
    currentParams: Record<string, unknown>

    currentSelectOrgId: Id
    currentSelectContactId: Id
    currentSelectWeekId: Id
    currentSelectShip: Id

    currentSelectAcceptAddr: Id
    quoteSelectAcceptAddrAccntId: Id
    selectPickVal: Id
    selectPickArr: Choice[]
  }
}

/** An entry of a list that the caller made himself. */
export type Choice = Pick<Lov, 'val' | 'name'>

type Shared = typeof root

/** What a picker answers, which shared fields it must and may be given, and its page data. */
export interface Opens<Answer, Needs extends keyof Shared = never, May extends keyof Shared = never, Data = undefined> {
  answer: Answer
  inputs: Pick<Shared, Needs> & Partial<Pick<Shared, May>>
  data: Data
}

/**
 * The pickers by the name of their page below `html/pick`, or by its whole path. An answer of null means
 * that the user wants none. An area adds its own:
 *
 *     declare module '@/pickers/protocol' { interface Pickers { 'html/order/gift.pick': Opens<Gift[], 'giftPool'> } }
 */
export interface Pickers {
  'accnt.pick': Opens<Rows.AccountRow | null, 'currentSelectAccnt', 'currentId' | 'pickPurpose'>
  'accnt.multi.pick': Opens<Rows.AccountRow[], 'currentSelectAccntList'>
  'dot.pick': Opens<Account, 'currentSelectDot', never, { security: string } | undefined>
  'kaStore.pick': Opens<Account, 'currentSelectDot'>
  'dealer.pick': Opens<Rows.DealerRow, 'pickDealerListName', 'currentSelectDealer', { acctType: string } | undefined>
  'kaDealer.pick': Opens<Rows.DealerRow, 'currentSelectDealer', never, { acctType: string } | undefined>
  'car.pick': Opens<Rows.CarRow, 'currentSelectCar'>
  'warehouse.pick': Opens<Rows.CarRow | null, 'pickParams', 'currentSelectwarehouse'>
  'dot.near': Opens<Account | null, 'queryDotParams'>

  'prod.type.pick': Opens<Rows.ProductModelRow | null, 'currentSelectProdModel'>
  'product.pick': Opens<Rows.ProductRow | null, 'currentSelectProd'>
  'tesmo.pick.prod': Opens<Rows.ProductRow | null, 'currentSelectProd'>
  'product.more.pick': Opens<Rows.QuantityRow[], 'pickListParamAccountId' | 'currentSelectProdList'>
  'order.pick': Opens<Rows.QuantityRow[], 'currentSelectAccntId'>
  'price.table.pick': Opens<Rows.PriceListRow, 'currentSelectAccntId', 'currentSelectDealer'>
  'order.type.pick': Opens<Rows.OrderTypeRow | null, 'currentSelectOrderType'>
  'order.type.big.pick': Opens<Rows.BigClassRow | null, 'currentSelectOrderTypeBig'>
  'order.type.small.pick': Opens<Rows.SmallClassRow | null, 'currentSelectOrderTypeSmall', never, { descLogisBill: string }>

  'opty.pick': Opens<Rows.OptyRow | null, 'currentSelectOpty'>
  'project.pick': Opens<Rows.ProjectRow, 'currentSelectProj'>
  'project.team.pick': Opens<Rows.ProjectMemberRow, 'currentSelectProjTeam' | 'pickParam'>
  'bank.opty.pick': Opens<Rows.BankOptyRow, 'currentSelectBankOpty'>

  'contact.pick': Opens<
    Rows.ContactRow | null,
    'ContactCurrentSelectAccntId' | 'currentSelectContact' | 'ContactPickRequired',
    'currentId' | 'pickPurpose'
  >
  'employee.pick': Opens<Rows.EmployeeRow | null, 'currentSelectEmp'>
  'visit.emp.pick': Opens<Rows.VisitEmployeeRow | null, 'currentSelectEmp' | 'currentParams'>
  'postn.emp.pick': Opens<Rows.PostnRow, 'currentSelectEmp'>
  'team.list.multi.pick': Opens<Rows.TeamMemberRow[]>
  'employee.multi.pick': Opens<Rows.PersonRow[], 'currentSelectEmpList'>

  'org.pick': Opens<Rows.OrgRow, 'currentSelectOrgId'>
  'org.report.pick': Opens<Rows.OrgRow, 'currentSelectOrgId'>
  'org.tree.pick': Opens<Pick<Rows.OrgRow, 'orgId' | 'orgName'>>
  'week.pick': Opens<Rows.MonthRow, never, 'currentSelectWeekId'>
  'date.pick': Opens<Rows.ShipDateRow, 'currentSelectShip'>

  'accnt.address.pick': Opens<Rows.AddressRow | null, 'currentSelectAcceptAddr' | 'quoteSelectAcceptAddrAccntId'>

  // What belongs to a dealer or a store, to be looked at.
  'saleRegion.multi.pick': Opens<undefined, 'currentSelectDealerId'>
  'priceList.multi.pick': Opens<undefined, 'currentSelectDealerId'>
  'org.multi.pick': Opens<undefined, 'currentSelectDealerId' | 'pickType'>
  'store.brands.multi.pick': Opens<undefined, 'currentSelectDealerId'>
  'store.category.multi.pick': Opens<undefined, 'currentSelectDealerId'>

  'select.pick': Opens<Choice | null, 'selectPickVal' | 'selectPickArr' | 'pickTitle' | 'pickRequired'>
}

/** The events whose listeners understand the picker's answer. */
export type AnswerEvent<Answer> = {
  [E in keyof AppEvents]: [Answer] extends [AppEvents[E]] ? E : never
}[keyof AppEvents]

type PathOf<P extends string> = P extends `html/${string}` ? P : `html/pick/${P}`
type PickerPages = { [P in keyof Pickers as PathOf<P>]: Pickers[P]['data'] }

declare module '@/app/pages' {
  interface Pages extends PickerPages {}
}

const pathOf = (page: string) => (page.startsWith('html/') ? page : `html/pick/${page}`)

/** Gets the answer of the picker that opens next, where no event is named for it. */
let asker: ((payload: unknown) => void) | undefined

/**
 * Lets the user choose, and answers his choice; `undefined` when he went back without one.
 *
 *     const account = await pick('accnt.pick', stack, { currentSelectAccnt: item.accntId })
 *     if (account !== undefined) item.accntId = account?.id
 */
export function pick<P extends keyof Pickers>(
  page: P,
  stack: PageStack,
  inputs: Pickers[P]['inputs'],
  ...[data]: Handed<Pickers[P]['data']>
): Promise<Pickers[P]['answer'] | undefined> {
  return new Promise((resolve) => {
    asker = (payload) => resolve(payload as Pickers[P]['answer'])
    Object.assign(root, { pickPurpose: undefined }, inputs, { selectType: undefined, pickNavigator: stack })
    stack.pushPath(pathOf(page), data)
    // Also where the page never came up: whoever waits must not wait for ever.
    whenLeft(stack, () => resolve(undefined))
  })
}

/**
 * Opens a picker that answers by an event, while it still lies there; going back answers nothing. For
 * screens whose event others hear too.
 *
 *     declare module '@/app/events' { interface AppEvents { optySelectAccnt: AccountRow | null } }
 *     on('optySelectAccnt', (row) => …)
 *     openPicker('accnt.pick', 'optySelectAccnt', stack, { currentSelectAccnt: item.accntId })
 */
export function openPicker<P extends keyof Pickers>(
  page: P,
  event: AnswerEvent<Pickers[P]['answer']>,
  stack: PageStack,
  inputs: Pickers[P]['inputs'],
  ...[data]: Handed<Pickers[P]['data']>
): void {
  asker = undefined
  Object.assign(root, { pickPurpose: undefined }, inputs, { selectType: event, pickNavigator: stack })
  stack.pushPath(pathOf(page), data)
}

/** Opens a page for choosing that does what follows itself: it writes into the record that it is handed, or submits it. */
export function openChooser<P extends PagePath>(stack: PageStack, page: P, ...data: Handed<Pages[P]>): void {
  Object.assign(root, { selectType: undefined, pickNavigator: stack })
  stack.pushPage(page, ...data)
}

/** How an open picker answers and leaves. */
interface Launch {
  /** What the row is chosen for. */
  purpose: string
  /** Still on the screen. */
  isOpen(): boolean
  answer(payload: unknown): void
  close(): void
}

/**
 * Takes the asker and the stack when the picker opens: another picker opened over it, from a page of
 * its own, must not make it answer to somebody else.
 */
export function takeLaunch(): Launch {
  const { selectType, pickNavigator, pickPurpose } = root
  const answerTo = asker
  let isOpen = true
  onScopeDispose(() => (isOpen = false), true)
  const close = () => {
    // A reply that comes after the user went back must not take away another page.
    if (isOpen) pickNavigator.popPage()
    isOpen = false
  }
  return {
    purpose: pickPurpose ?? selectType ?? '',
    isOpen: () => isOpen,
    answer(payload) {
      if (!isOpen) return
      if (selectType) emit(selectType, payload as never)
      else answerTo?.(payload)
      close()
    },
    close,
  }
}
