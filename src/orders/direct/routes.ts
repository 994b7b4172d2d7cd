import { screen, type Routes } from '@/app/pages'
import type { OrderTypeRow } from '@/pickers/rows'

declare module '@/app/pages' {
  interface Pages {
    'html/directOrder/direct.store.list': undefined
    /** Opened at a store, it gets its record. */
    'html/directOrder/direct.order.new': { accntItem: object } | undefined
    'html/directOrder/direct.order.item': undefined
    'html/directOrder/direct.order.add.product': undefined
    'html/directOrder/direct.order.gift.add.product': undefined
    'html/directOrder/direct.auto.order.add.product': undefined
  }
}

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/directOrder/select.order.num': Opens<Choice | null, 'selectPickVal' | 'selectPickArr' | 'pickTitle' | 'pickRequired'>
    'html/directOrder/select.order.type': Opens<OrderTypeRow, 'currentSelectOrderType'>
  }
}

const goods = () => import('./goodsPick.vue')

export const routes: Routes = {
  'html/directOrder/direct.order': () => import('./list.vue'),
  'html/directOrder/direct.store.list': () => import('./stores.vue'),
  'html/directOrder/direct.order.new': () => import('./new.vue'),
  'html/directOrder/direct.order.item': () => import('./item.vue'),
  'html/directOrder/select.order.num': screen(() => import('@/pickers/ValuePick.vue'), { kind: 'choice' }),
  'html/directOrder/select.order.type': screen(() => import('@/pickers/Pick.vue'), { name: 'select.order.type' }),
  'html/directOrder/direct.order.add.product': screen(goods, { source: 'goods' }),
  'html/directOrder/direct.order.gift.add.product': screen(goods, { source: 'gifts' }),
  'html/directOrder/direct.auto.order.add.product': screen(goods, { source: 'suggestions' }),
}
