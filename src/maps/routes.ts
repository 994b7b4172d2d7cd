import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/pick/dot.near': () => import('./near.pick.vue'),
  'html/system/system.map': () => import('./organisation.vue'),
}
