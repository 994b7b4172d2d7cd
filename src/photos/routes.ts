import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/common/img': () => import('./img.vue'),
}
