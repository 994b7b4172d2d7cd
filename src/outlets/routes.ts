/*
 * Maps the page paths of outlets and KA stores to the components that draw them. A handful of
 * components serve many paths: the small helpers bind a dynamically imported component to the
 * props that tell one use from another. The table for accounts stored on the phone is spread into
 * this one, so a single export covers both. The declaration merged into Pages fixes what data a
 * path takes when it is opened.
 */
import { screen, type Page, type Routes } from '@/app/pages'
import type { OfRecord } from '@/records/collecting'
import type { Order } from '@/records/orders'
import type { OutletKind } from './details/account'
import type { FromPlace } from './details/new.controller'
import type { orderKinds } from './details/order'
import type { VariantName } from './details/variants'
import type { ListName } from './lists'
import { routes as stored } from './stored/routes'

declare module '@/app/pages' {
  // Merges with the interface of the same name in '@/app/pages'. A path typed undefined takes no
  // data, the order pages need the record they show, and 'html/dot/dot.baidu.new' takes a place or
  // nothing.
  interface Pages {
    'html/dot/dot.item.main': undefined
    'html/DMS/dot/dot.item.main': undefined
    'html/kaStore/kaStore.item.main': undefined

    'html/dot/dot.item': undefined
    'html/DMS/dot/dot.item': undefined
    'html/kaStore/kaStore.item': undefined

    'html/dot/dot.item.new': undefined
    'html/dot/dot.baidu.new': FromPlace | undefined
    'html/DMS/dot/dot.item.new': undefined
    'html/kaStore/kaStore.item.new': undefined

    'html/dot/order.item': OfRecord<Order>
    'html/DMS/dot/order.item': OfRecord<Order>
    'html/kaStore/order.item': OfRecord<Order>
    'html/dot/cost.history': undefined
    'html/DMS/dot/cost.history': undefined
  }
}

const list = (name: ListName): Page => screen(() => import('./dot.vue'), { name })
const detail = (name: VariantName): Page => screen(() => import('./details/detail.vue'), { name })
const form = () => import('./details/form.vue')
const fresh = (kind: OutletKind): Page => screen(() => import('./details/new.vue'), { kind })
const order = (kind: keyof typeof orderKinds): Page => screen(() => import('./details/order.vue'), { kind })
const costHistory = () => import('./details/costHistory.vue')

/** The lists in the tabs of a detail. */
const tabs = (folder: string, names: string): Routes =>
  Object.fromEntries(
    names.split(' ').map((name) => [`${folder}/${name}.list`, screen(() => import('./details/TabList.vue'), { page: `${name}.list` })]),
  )
/**
 * The names must be parted by single spaces, since tabs splits on them: 'stock' under 'html/dot'
 * becomes the path 'html/dot/stock.list' with the prop page 'stock.list'. A doubled space would
 * add the path 'html/dot/.list'.
 */
const OUTLET_TABS = 'stock sales batch product order cost cost.feedback device SOS distribution'

/**
 * The stored routes are spread first, so a path repeated further down would replace theirs.
 */
export const routes: Routes = {
  ...stored,
  'html/dot/dot': list('sales'),
  'html/dot/dot.baidu': list('nearby'),
  'html/DMS/dot/dot': list('dealer'),
  'html/kaStore/kaStore': list('ka'),

  'html/dot/dot.item.main': detail('sales'),
  'html/DMS/dot/dot.item.main': detail('dealer'),
  'html/kaStore/kaStore.item.main': detail('ka'),

  'html/dot/dot.item': form,
  'html/DMS/dot/dot.item': form,
  'html/kaStore/kaStore.item': form,
  ...tabs('html/dot', `${OUTLET_TABS} activity`),
  ...tabs('html/DMS/dot', OUTLET_TABS),
  'html/DMS/dot/visit.cj.result': () => import('./details/visitPhotos.vue'),
  ...tabs('html/kaStore', 'psi psi.cx batch product activity order device SOS distribution'),
  'html/kaStore/members.list': () => import('./details/members.vue'),

  'html/dot/order.item': order('sales'),
  'html/DMS/dot/order.item': order('sales'),
  'html/kaStore/order.item': order('direct'),
  'html/dot/cost.history': costHistory,
  'html/DMS/dot/cost.history': costHistory,

  'html/dot/dot.item.new': fresh('Store'),
  'html/dot/dot.baidu.new': fresh('Store'),
  'html/DMS/dot/dot.item.new': fresh('Store'),
  'html/kaStore/kaStore.item.new': fresh('KAStore'),
}
