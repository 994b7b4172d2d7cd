import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/serviceProject/serviceItem': undefined
    'html/serviceProject/serviceFlowUp': undefined
    'html/serviceProject/report': undefined
    'html/serviceProject/reportByPercent': undefined
    'html/serviceProject/ProjectList': undefined
    'html/serviceProject/projectItemMain': undefined
  }
}

const projects = async () => (await import('./projects')).projects

export const routes: Routes = {
  'html/serviceProject/service': () => import('./list.vue'),
  'html/serviceProject/serviceItem': formOf(async () => (await import('./form')).taskForm),
  'html/serviceProject/serviceFlowUp': () => import('../service/followUps.vue'),
  'html/serviceProject/report': () => import('./counts.vue'),
  'html/serviceProject/reportByPercent': () => import('./progress.vue'),
  'html/serviceProject/ProjectList': listOf(projects),
  'html/serviceProject/projectItemMain': formOf(projects),
  'html/serviceProject/projectItem': () => import('@/records/ModuleTab.vue'),
  'html/serviceProject/projectTeam': () => import('./team.vue'),
}
