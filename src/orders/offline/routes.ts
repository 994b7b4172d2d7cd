import { screen, type Page, type Routes } from '@/app/pages'
import type { Choice, Opens } from '@/pickers/protocol'
import type { KindName } from './all'

type OpensTypes = Opens<Choice | null, 'selectPickVal' | 'selectPickArr' | 'pickTitle' | 'pickRequired'>

declare module '@/app/pages' {
  interface Pages {
    'html/directOrderOffLine/direct.store.list': undefined
    'html/directOrderOffLine/direct.order.new': undefined
    'html/directOrderOffLine/direct.order.item': undefined
    'html/directOrderOffLine/direct.order.add.product': undefined
    'html/directOrderOffLine/direct.order.gift.add.product': undefined
    'html/orderOffline/order.new': undefined
    'html/orderOffline/order.item': undefined
  }
}

declare module '@/pickers/protocol' {
  interface Pickers {
    'html/directOrderOffLine/select.order.type': OpensTypes
    'html/orderOffline/select.order.type': OpensTypes
  }
}

const list = (kind: KindName): Page => screen(() => import('./list.vue'), { kind })
const order = (kind: KindName, fresh = false): Page => screen(() => import('./order.vue'), { kind, fresh })
const goods = () => import('./goods.vue')
const types = screen(() => import('@/pickers/ValuePick.vue'), { kind: 'choice' })

export const routes: Routes = {
  'html/directOrderOffLine/direct.order': list('direct'),
  'html/directOrderOffLine/direct.store.list': () => import('./stores.vue'),
  'html/directOrderOffLine/direct.order.new': order('direct', true),
  'html/directOrderOffLine/direct.order.item': order('direct'),
  'html/directOrderOffLine/select.order.type': types,
  'html/directOrderOffLine/direct.order.add.product': screen(goods, { source: 'goods' }),
  'html/directOrderOffLine/direct.order.gift.add.product': screen(goods, { source: 'gifts' }),

  'html/orderOffline/order': list('sales'),
  'html/orderOffline/order.new': order('sales', true),
  'html/orderOffline/order.item': order('sales'),
  'html/orderOffline/select.order.type': types,
  'html/orderOffline/order.add.product': screen(() => import('../sales/goodsPick.vue'), { source: 'stored' }),
}
