import { screen, type Routes } from '@/app/pages'
import { RECORDS } from './kinds'

const record = () => import('./record.vue')

export const routes: Routes = {
  'html/approval/approval': () => import('./inbox.vue'),
  'html/approval/approval.item': () => import('./item.vue'),
  ...Object.fromEntries(RECORDS.map((of) => [`html/approval/approval.${of}.detail`, screen(record, { of })])),
}
