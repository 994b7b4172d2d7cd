import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/quickRecord/quick.record.order.new': undefined
    'html/quickRecord/quick.record.prod.list': undefined
  }
}

export const routes: Routes = {
  'html/quickRecord/quick.record': () => import('./stores.vue'),
  'html/quickRecord/quick.record.order.new': () => import('./order.vue'),
  'html/quickRecord/quick.record.prod.list': () => import('./goods.vue'),
}
