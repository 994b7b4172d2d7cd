import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/notice/notice.item': undefined
    'html/message/message.item': undefined
  }
}

export const routes: Routes = {
  'html/notice/notice.list': () => import('./notices.vue'),
  'html/notice/notice.item': () => import('./notice.vue'),
  'html/message/message.list': () => import('./messages.vue'),
  'html/message/message.item': () => import('./message.vue'),
}
