import type { Routes } from '@/app/pages'

export const routes: Routes = {
  'html/forum/forum': () => import('./forum.vue'),
  'html/forum/forum.my.posted': () => import('./mine.vue'),
  'html/forum/forum.posted': () => import('./posted.vue'),
  'html/forum/forum.contacts.auth': () => import('./viewers.vue'),
}
