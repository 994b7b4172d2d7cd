/*
 * Maps page addresses to the components that show them, and adds to the app's page types what some
 * of these pages are asked with. Addresses in `PLAIN` all lead to one component and differ by the
 * name passed along; the others are written out, some sharing a component under a different
 * `kind`, `name` or `purpose`. Components are imported inside functions, so loading this table
 * loads none of them.
 */
import { screen, type Routes } from '@/app/pages'
import type { ApproverQuestion } from './approver.controller'
import type { FlowPersonQuestion } from './flowPerson.controller'
import type { AddressQuestion, ValueQuestion } from './lovPick'
import type { MentionQuestion } from './mentions'

/**
 * Merges into the interface of the pages module and exists for the compiler alone. A key declared
 * elsewhere too must have the same type there, or compilation fails.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/pick/lov.pick': ValueQuestion
    'html/pick/address.pick': ValueQuestion
    'html/pick/address.one.pick': AddressQuestion
    'html/pick/change.price.qty': undefined
    'html/pick/contacts.pick': MentionQuestion
    'html/pick/appro.user.pick': ApproverQuestion
    'html/approval/approval.emp.pick': FlowPersonQuestion
    'html/approval/approval.user.pick': FlowPersonQuestion
    'html/menu/address.filter': undefined
  }
}

/** Pages that differ in their descriptor alone. */
const PLAIN = [
  'accnt.pick', 'accnt.multi.pick', 'dot.pick', 'kaStore.pick', 'dealer.pick', 'kaDealer.pick', 'car.pick',
  'warehouse.pick', 'accnt.address.pick',
  'prod.type.pick', 'product.pick', 'tesmo.pick.prod', 'price.table.pick', 'priceList.multi.pick',
  'order.type.pick', 'order.type.big.pick', 'order.type.small.pick',
  'opty.pick', 'project.pick', 'project.team.pick', 'bank.opty.pick', 'saleRegion.multi.pick',
  'store.brands.multi.pick', 'store.category.multi.pick',
  'employee.pick', 'visit.emp.pick', 'postn.emp.pick', 'team.list.multi.pick', 'employee.multi.pick',
  'org.pick', 'org.report.pick', 'org.multi.pick', 'week.pick', 'date.pick',
] as const

/**
 * A plain name gets the fixed prefix: `week.pick` becomes `html/pick/week.pick` with `{ name:
 * 'week.pick' }`, so a page under another folder needs its own entry. The spread comes first, so
 * an entry written out below would replace a plain one of the same address.
 */
export const routes: Routes = {
  ...Object.fromEntries(PLAIN.map((name) => [`html/pick/${name}`, screen(() => import('./Pick.vue'), { name })])),
  'html/pick/lov.pick': screen(() => import('./ValuePick.vue'), { kind: 'lov' }),
  'html/pick/address.pick': screen(() => import('./ValuePick.vue'), { kind: 'address' }),
  'html/pick/select.pick': screen(() => import('./ValuePick.vue'), { kind: 'choice' }),
  'html/pick/product.more.pick': screen(() => import('./QuantityPick.vue'), { name: 'product.more.pick' }),
  'html/pick/order.pick': screen(() => import('./QuantityPick.vue'), { name: 'order.pick' }),
  'html/pick/change.price.qty': () => import('./PriceQty.vue'),
  'html/pick/contact.pick': () => import('./ContactPick.vue'),
  'html/pick/contacts.pick': () => import('./MentionPick.vue'),
  'html/pick/appro.user.pick': () => import('./ApproverPick.vue'),
  'html/approval/approval.emp.pick': screen(() => import('./FlowPersonPick.vue'), { purpose: 'transfer' }),
  'html/approval/approval.user.pick': screen(() => import('./FlowPersonPick.vue'), { purpose: 'next' }),
  'html/pick/org.tree.pick': () => import('./OrgTree.vue'),
  'html/pick/address.one.pick': () => import('./AddressPick.vue'),
  'html/menu/address.filter': () => import('./AddressFilter.vue'),
}
