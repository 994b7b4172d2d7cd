import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/workplan/workPlanDetail': undefined
    'html/workplan/wkPlanDetail': undefined
    'html/workplan/calendar': undefined
  }
}

const own = async () => (await import('./plans')).plans
const partner = async () => (await import('./plans')).partnerPlans
const list = () => import('./list.vue')

export const routes: Routes = {
  'html/workplan/workPlan': listOf(own, list),
  'html/workplan/workPlanDetail': formOf(own),
  'html/workplan/wkPlan': listOf(partner, list),
  'html/workplan/wkPlanDetail': formOf(partner),
  'html/workplan/calendar': () => import('./calendar.vue'),
}
