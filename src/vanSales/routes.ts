/*
 * Maps page paths to views that are imported only when a page is opened. `ofEdition` builds the
 * same set of pages under two folders, and `routes` adds those that exist for the driver alone.
 * The paths are also written out where pages are pushed or picked, so both sides have to change
 * together.
 */
import { screen, type Routes } from '@/app/pages'
import type { EditionName } from './editions'

const general = () => import('./general.vue')
const documents = () => import('./stock/documents.vue')
const orders = () => import('./orders/orders.vue')
const order = () => import('./orders/storedOrder.vue')
const preview = () => import('./orders/preview.vue')
/**
 * Serves two paths, told apart by `move`.
 */
const document = () => import('./stock/document.vue')
const view = () => import('./view.vue')
/**
 * One picker behind four paths; `kind` tells it which goods are wanted.
 */
const goods = () => import('./GoodsPick.vue')

/** What the driver and the dealer's administrator both have, each below a folder of his own. */
const ofEdition = (folder: string, edition: EditionName): Routes => ({
  [`${folder}/car.pin`]: screen(() => import('./dashboard.vue'), { edition }),
  [`${folder}/car.pin.general`]: general,
  [`${folder}/Inventory.documents`]: documents,
  [`${folder}/car.sales.order`]: orders,
  [`${folder}/car.order.item`]: order,
  [`${folder}/car.order.look`]: preview,
  [`${folder}/car.take`]: screen(document, { move: 'take' }),
  [`${folder}/car.out`]: screen(document, { move: 'out' }),
  [`${folder}/inventory.transaction.item`]: view,
})

/**
 * The administrator has no route for a new order, a stock count or the daily report.
 */
export const routes: Routes = {
  ...ofEdition('html/carPin', 'driver'),
  ...ofEdition('html/DMS/carPinManage', 'administrator'),
  'html/carPin/daliy.sales.report': () => import('./report.vue'),
  'html/carPin/car.order.new': () => import('./orders/newOrder.vue'),
  'html/carPin/car.pin.item': () => import('./stock/count.vue'),
  'html/carPin/add.product': screen(goods, { kind: 'order' }),
  'html/carPin/inventory.add.product': screen(goods, { kind: 'warehouse' }),
  'html/carPin/car.select.product': screen(goods, { kind: 'van' }),
  'html/carPin/vehicle.add.product': screen(goods, { kind: 'catalogue' }),
}
