import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/common/img': undefined
  }
}

export const routes: Routes = {
  'html/common/img': () => import('./img.vue'),
}
