import type { Routes } from '@/app/pages'
import type { Account } from '@/services/account'

declare module '@/app/pages' {
  interface Pages {
    'html/system/system.map': undefined
    'html/dot/dot.baidu.map': undefined
    'html/map/list.baidu.maps': undefined
    'html/map/location.baidu.maps': { acctItem: Account }
  }
}

export const routes: Routes = {
  'html/pick/dot.near': () => import('./near.pick.vue'),
  'html/dot/dot.baidu.map': () => import('./dotMap.vue'),
  'html/map/list.baidu.maps': () => import('./list.vue'),
  'html/map/location.baidu.maps': () => import('./location.vue'),
  'html/system/system.map': () => import('./organisation.vue'),
}
