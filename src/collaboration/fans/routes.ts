import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/fans/fans.count': undefined
    'html/fans/send.message': undefined
  }
}

export const routes: Routes = {
  'html/fans/fans.list': () => import('./fans.vue'),
  'html/fans/fans.count': () => import('./count.vue'),
  'html/fans/send.message': () => import('./chat.vue'),
}
