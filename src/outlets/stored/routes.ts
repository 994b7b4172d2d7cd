/*
 * Maps the paths of accounts kept on the phone to their pages. Lists, details, tabs and orders
 * reuse the components of the parent folder, told by a name or kind what to show, while facts and
 * the rows of a product have components here. The parent's routes spread this table into their
 * own.
 */
import { screen, type Page, type Routes } from '@/app/pages'
import type { orderKinds } from '../details/order'
import type { ListName } from '../lists'
import type { StoredName } from './accounts'
import type { ViewName } from './pages'

declare module '@/app/pages' {
  // These two are the pages that the stored lists name as their item. The pages behind the rows of
  // a tab are declared in './pages', with the data they need.
  interface Pages {
    'html/dotOffLine/dot.item.main': undefined
    'html/kaStoreOffLine/kaStore.item.main': undefined
  }
}

const list = (name: ListName): Page => screen(() => import('../dot.vue'), { name })
const detail = (name: StoredName): Page => screen(() => import('../details/detail.vue'), { name })
const facts = (name: StoredName): Page => screen(() => import('./facts.vue'), { name })
/**
 * The prop is the page name without its folder, so both kinds of account can share 'batch.list'.
 * The path has to equal folder and page of the entry in storedAccounts, from which the controller
 * builds the address of the tab.
 */
const tab = (page: string): Page => screen(() => import('../details/TabList.vue'), { page })
const goods = (view: ViewName): Page => screen(() => import('./goods.vue'), { view })
const order = (kind: keyof typeof orderKinds): Page => screen(() => import('../details/order.vue'), { kind })

export const routes: Routes = {
  'html/dotOffLine/dot': list('storedOutlets'),
  'html/dotOffLine/dot.item.main': detail('storedOutlet'),
  'html/dotOffLine/dot.item': facts('storedOutlet'),
  'html/dotOffLine/batch.list': tab('batch.list'),
  'html/dotOffLine/order.list': tab('order.list'),
  'html/dotOffLine/stock.list': tab('stock.list'),
  'html/dotOffLine/batch.item': goods('outletBatches'),
  'html/dotOffLine/order.item': order('storedSales'),

  'html/kaStoreOffLine/kaStore': list('storedKaStores'),
  'html/kaStoreOffLine/kaStore.item.main': detail('storedKaStore'),
  'html/kaStoreOffLine/kaStore.item': facts('storedKaStore'),
  'html/kaStoreOffLine/psi.list': tab('psi.list'),
  'html/kaStoreOffLine/batch.list': tab('batch.list'),
  'html/kaStoreOffLine/order.list': tab('order.list'),
  'html/kaStoreOffLine/stock.list': tab('stock.list'),
  'html/kaStoreOffLine/psi.history': screen(() => import('../ledger/history.vue'), { ledger: 'products', title: '盘点历史' }),
  'html/kaStoreOffLine/batch.item': goods('kaBatches'),
  'html/kaStoreOffLine/order.item': order('storedDirect'),
  'html/kaStoreOffLine/stock.item': goods('kaStock'),
}
