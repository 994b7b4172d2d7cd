import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/main/main': () => import('./Home.vue'),
}
