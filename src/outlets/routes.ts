import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/dot/dot': () => import('./dot.vue'),
  'html/dot/dot.item': () => import('./dot.item.vue'),
}
