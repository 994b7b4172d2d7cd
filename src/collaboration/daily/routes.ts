import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/dailyReport/daily.report.item': undefined
    'html/dailyReport/daily.report.new': undefined
  }
}

export const routes: Routes = {
  'html/dailyReport/daily.report.list': () => import('./reports.vue'),
  'html/dailyReport/daily.report.item': () => import('./report.vue'),
  'html/dailyReport/daily.report.new': () => import('./writing.vue'),
}
