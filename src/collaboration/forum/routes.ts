import { screen, type Routes } from '@/app/pages'

const record = () => import('./record.vue')

export const routes: Routes = {
  'html/forum/forum': () => import('./forum.vue'),
  'html/forum/forum.my.posted': () => import('./mine.vue'),
  'html/forum/forum.posted': () => import('./posted.vue'),
  'html/forum/forum.contacts.auth': () => import('./viewers.vue'),
  'html/forum/forum.opty.item': screen(record, { of: 'opty' }),
  'html/forum/forum.order.item': screen(record, { of: 'order' }),
  'html/forum/forum.service.item': screen(record, { of: 'service' }),
  'html/forum/forum.agreement.item': screen(record, { of: 'agreement' }),
}
