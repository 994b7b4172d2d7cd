import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/forum/forum.item': () => import('./thread.vue'),
}
