import type { Routes } from '@/app/pages'
import type { Settlement } from './records'

declare module '@/app/pages' {
  interface Pages {
    'html/DMS/purchaseOrder/purchase.order.new': undefined
    'html/DMS/purchaseOrder/product.pick': undefined
    'html/DMS/purchaseOrder/purchase.order.detail': undefined
    'html/DMS/purchaseOrder/order.detail.statistics': undefined
    'html/DMS/purchaseOrder/cost.list': undefined
    /** The settlement's id, and the settlement. */
    'html/DMS/purchaseOrder/cost.order.list': string
    'html/DMS/purchaseOrder/cost.product.limit.list': Settlement
  }
}

export const routes: Routes = {
  'html/DMS/purchaseOrder/purchase.order': () => import('./list.vue'),
  'html/DMS/purchaseOrder/purchase.order.detail': () => import('./detail.vue'),
  'html/DMS/purchaseOrder/purchase.order.new': () => import('./wizard.vue'),
  'html/DMS/purchaseOrder/product.pick': () => import('./ProductPick.vue'),
  'html/DMS/purchaseOrder/order.detail.statistics': () => import('./statistics.vue'),
  'html/DMS/purchaseOrder/cost.list': () => import('./settlements.vue'),
  'html/DMS/purchaseOrder/cost.order.list': () => import('./settledOrders.vue'),
  'html/DMS/purchaseOrder/cost.product.limit.list': () => import('./productLimits.vue'),
}
