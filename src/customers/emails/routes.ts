/*
 * Registers the mail list and the mail page, each component imported when its loader runs.
 */
import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/email/incoming.email.item': undefined
  }
}

export const routes: Routes = {
  'html/email/incoming.email.list': () => import('./list.vue'),
  'html/email/incoming.email.item': () => import('./email.vue'),
}
