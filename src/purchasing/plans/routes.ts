import { screen, type Routes } from '@/app/pages'
import { root } from '@/app/state'
import type { PickerKind } from '@/pickers/pick.controller'
import type { Offer } from '../offers'
import type { PlanTask } from './wizard.controller'
import type { Plan } from './records'

declare module '@/app/pages' {
  interface Pages {
    'html/DMS/requireGoodsPlan/require.goods.plan.new': PlanTask
    'html/DMS/requireGoodsPlan/fresh.purchase.plan.item': { item: Plan }
    'html/DMS/requireGoodsPlan/fresh.order.min.detail': undefined
    'html/DMS/requireGoodsPlan/product.pick': undefined
  }
}
declare module '@/pickers/protocol' {
  interface Pickers {
    /** Null takes the caller's product away. */
    'html/DMS/requireGoodsPlan/require.goods.product': Opens<Offer | null, 'currentSelectProd'>
  }
}

/** Narrows the lines of plans to one product. */
const products: PickerKind<Offer> = {
  title: '产品',
  path: '/dmsapp/product/freshReqProdList',
  params: () => ({ acctId: root.user.acctId }),
  current: () => root.currentSelectProd || undefined,
  none: {},
  shows: ({ prodName }) => [prodName],
}

export const routes: Routes = {
  'html/DMS/requireGoodsPlan/require.goods.plan': () => import('./list.vue'),
  'html/DMS/requireGoodsPlan/require.goods.plan.new': () => import('./wizard.vue'),
  'html/DMS/requireGoodsPlan/fresh.purchase.plan.item': () => import('./detail.vue'),
  'html/DMS/requireGoodsPlan/fresh.order.min.detail': () => import('./lineList.vue'),
  'html/DMS/requireGoodsPlan/product.pick': () => import('./ProductPick.vue'),
  'html/DMS/requireGoodsPlan/require.goods.product': screen(() => import('../RowPick.vue'), { kind: products }),
}
