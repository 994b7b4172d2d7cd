import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/cost/cost.item': undefined
    'html/cost/cost.check.map': undefined
    'html/cost/cost.activity.step': undefined
  }
}

export const routes: Routes = {
  'html/cost/cost.list': () => import('./list.vue'),
  'html/cost/cost.item': () => import('./item.vue'),
  'html/cost/add.cost': () => import('./feedback.vue'),
  'html/cost/cost.check.map': () => import('@/onsite/sign.vue'),
  'html/cost/cost.activity.step': () => import('@/onsite/step.vue'),
}
