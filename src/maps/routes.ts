import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/system/system.map': undefined
  }
}

export const routes: Routes = {
  'html/pick/dot.near': () => import('./near.pick.vue'),
  'html/system/system.map': () => import('./organisation.vue'),
}
