import { screen, type Routes } from '@/app/pages'
import type { Choice, Opens } from '@/pickers/protocol'
import type { OrderTypeRow } from '@/pickers/rows'

type OpensNumbers = Opens<Choice | null, 'selectPickVal' | 'selectPickArr' | 'pickTitle' | 'pickRequired'>
type OpensTypes = Opens<OrderTypeRow, 'currentSelectOrderType'>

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
    'html/directOrder/select.order.num': OpensNumbers
    'html/directOrder/select.order.type': OpensTypes
    'html/quickRecord/quick.record.order.num': OpensNumbers
    'html/quickRecord/quick.record.order.type': OpensTypes
  }
}

const numbers = screen(() => import('@/pickers/ValuePick.vue'), { kind: 'choice' })
const types = screen(() => import('@/pickers/Pick.vue'), { name: 'select.order.type' })
const goods = () => import('./goodsPick.vue')

export const routes: Routes = {
  'html/directOrder/direct.order': () => import('./list.vue'),
  'html/directOrder/direct.store.list': () => import('./stores.vue'),
  'html/directOrder/direct.order.new': () => import('./new.vue'),
  'html/directOrder/direct.order.item': () => import('./item.vue'),
  'html/directOrder/select.order.num': numbers,
  'html/directOrder/select.order.type': types,
  'html/quickRecord/quick.record.order.num': numbers,
  'html/quickRecord/quick.record.order.type': types,
  'html/directOrder/direct.order.add.product': screen(goods, { source: 'goods' }),
  'html/directOrder/direct.order.gift.add.product': screen(goods, { source: 'gifts' }),
  'html/directOrder/direct.auto.order.add.product': screen(goods, { source: 'suggestions' }),
}
