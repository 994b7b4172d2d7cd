import { screen, type Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/attendance/attendance.check': undefined
    'html/attendance/attendance.check.map': undefined
    'html/attendance/attendance.check.record': undefined
    'html/attendance/attendance.leave.new': undefined
    'html/attendance/attendance.leave.record': undefined
  }
}

const records = () => import('./records.vue')

export const routes: Routes = {
  'html/attendance/attendance': () => import('./home.vue'),
  'html/attendance/attendance.check': () => import('./check.vue'),
  'html/attendance/attendance.check.map': () => import('./map.vue'),
  'html/attendance/attendance.check.record': screen(records, { type: 'sign' }),
  'html/attendance/attendance.leave.new': () => import('./leave.vue'),
  'html/attendance/attendance.leave.record': screen(records, { type: 'leave' }),
}
