/*
 * Maps page paths to lazily loaded screens, once for staff under html/order and once for dealers
 * under html/DMS/order. Both folders share the same components; the order, new and item pages are
 * told their edition, and the two goods pages differ only in their source.
 */
import { screen, type Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/order/order.new': undefined
    'html/order/order.item': undefined
    'html/order/select.order.type': undefined
    'html/DMS/order/order.new': undefined
    'html/DMS/order/order.item': undefined
    'html/DMS/order/select.order.type': undefined
  }
}

const goods = () => import('./goodsPick.vue')

const pages = (folder: string, edition: 'staff' | 'dealer'): Routes => ({
  [`${folder}/order`]: screen(() => import('./list.vue'), { edition }),
  [`${folder}/order.new`]: screen(() => import('./new.vue'), { edition }),
  [`${folder}/order.item`]: screen(() => import('./item.vue'), { edition }),
  // Gets no edition, so this page is the same in both folders.
  [`${folder}/select.order.type`]: () => import('./orderType.vue'),
  [`${folder}/order.add.product`]: screen(goods, { source: 'offered' }),
  [`${folder}/order.auto.add.product`]: screen(goods, { source: 'suggested' }),
})

export const routes: Routes = { ...pages('html/order', 'staff'), ...pages('html/DMS/order', 'dealer') }
