import type { Routes } from '@/app/pages'
import type { Account } from '@/services/account'

declare module '@/app/pages' {
  interface Pages {
    'html/system/system.map': undefined
    'html/accnt/accnt.item.location': undefined
    'html/vrl-account/accnt.item.location': undefined
    'html/dot/dot.baidu.map': undefined
    'html/map/list.baidu.maps': undefined
    'html/map/location.baidu.maps': { acctItem: Account }
  }
}

const address = () => import('./address.vue')

export const routes: Routes = {
  'html/pick/dot.near': () => import('./near.pick.vue'),
  'html/dot/dot.baidu.map': () => import('./dotMap.vue'),
  'html/accnt/accnt.item.location': address,
  'html/vrl-account/accnt.item.location': address,
  'html/map/baidu.maps': () => import('./demo.vue'),
  'html/map/list.baidu.maps': () => import('./list.vue'),
  'html/map/location.baidu.maps': () => import('./location.vue'),
  'html/system/system.map': () => import('./organisation.vue'),
}
