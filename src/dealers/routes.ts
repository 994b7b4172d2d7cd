import { screen, type Page, type Routes } from '@/app/pages'
import type { DealerPage } from './firm/tabs'
import type { VariantName } from './firm/variants'

/** The pages behind the rows of a dealer's tabs. */
type RowPages = Record<`html/${'' | 'DMS/'}dealer1/${DealerPage}`, { record: object }>

declare module '@/app/pages' {
  interface Pages extends RowPages {
    'html/dealer1/dealer1.item.main': undefined
    'html/DMS/dealer1/dealer1.item.main': undefined
    'html/kaDealer/kaDealer.item.main': undefined
    'html/dealer1OffLine/dealer1.item.main': undefined

    'html/dealer/dealer.item.main': undefined
    'html/dealer/addr.item': undefined
    'html/dealer/bill.item': undefined
    'html/store/store.item.main': undefined
    'html/store/store.design.item': undefined
    'html/store/store.inspect.item': undefined
  }
}

const list = (name: VariantName): Page => screen(() => import('./firm/list.vue'), { name })
const detail = (name: VariantName): Page => screen(() => import('./firm/detail.vue'), { name })
const facts = () => import('./firm/facts.vue')
const tabs = (folder: string, names: string): Routes =>
  Object.fromEntries(names.split(' ').map((name) => [`${folder}/${name}.list`, screen(() => import('./firm/TabList.vue'), { page: `${name}.list` })]))

/** The firm's people and the dealers' own see the same. */
const dealer = (folder: string, name: VariantName): Routes => ({
  [`${folder}/dealer1`]: list(name),
  [`${folder}/dealer1.item.main`]: detail(name),
  [`${folder}/dealer1.item`]: facts,
  ...tabs(folder, 'addr dot activity stock target order'),
  [`${folder}/stock.item`]: () => import('./firm/stock.vue'),
  [`${folder}/target.item`]: () => import('./firm/target.vue'),
  [`${folder}/order.item`]: () => import('./firm/order.vue'),
})

const subRecord = () => import('@/records/SubRecordPage.vue')

export const routes: Routes = {
  ...dealer('html/dealer1', 'sales'),
  ...dealer('html/DMS/dealer1', 'dealer'),

  'html/kaDealer/kaDealer': list('ka'),
  'html/kaDealer/kaDealer.item.main': detail('ka'),
  'html/kaDealer/kaDealer.item': facts,
  ...tabs('html/kaDealer', 'addr dot activity'),

  'html/dealer1OffLine/dealer1': () => import('./offline/list.vue'),
  'html/dealer1OffLine/dealer1.item.main': () => import('./offline/card.vue'),

  'html/dealer/dealer': () => import('./tenant/list.vue'),
  'html/dealer/dealer.item.main': () => import('./tenant/detail.vue'),
  'html/dealer/dealer.item': () => import('./tenant/form.vue'),
  'html/dealer/contact.list': () => import('./tenant/contacts.vue'),
  'html/dealer/addr.list': () => import('./tenant/addresses.vue'),
  'html/dealer/addr.item': () => import('./tenant/address.vue'),
  'html/dealer/bill.list': () => import('./tenant/bills.vue'),
  'html/dealer/bill.item': subRecord,
  'html/dealer/store.list': () => import('./tenant/stores.vue'),
  'html/dealer/cash.deposit': () => import('./tenant/deposit.vue'),
  'html/dealer/agreement.list': () => import('./tenant/agreements.vue'),

  'html/store/store': () => import('./stores/list.vue'),
  'html/store/store.item.main': () => import('./stores/detail.vue'),
  'html/store/store.item': () => import('./stores/form.vue'),
  'html/store/store.design.list': screen(() => import('./stores/records.vue'), { kind: 'designs' }),
  'html/store/store.design.item': subRecord,
  'html/store/store.inspect.list': screen(() => import('./stores/records.vue'), { kind: 'inspections' }),
  'html/store/store.inspect.item': subRecord,
}
