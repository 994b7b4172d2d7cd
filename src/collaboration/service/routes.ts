import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/service/serviceItem': undefined
    'html/service/serviceFlowUp': undefined
    'html/serviceReg/serviceRegItem': undefined
    'html/serviceReg/serviceFlowUp': undefined
  }
}

const requests = async () => (await import('./requests')).requests
const registrations = async () => (await import('./registrations')).registrations
const followUps = () => import('./followUps.vue')

export const routes: Routes = {
  'html/service/service': listOf(requests),
  'html/service/serviceItem': formOf(requests),
  'html/service/serviceFlowUp': followUps,
  'html/serviceReg/serviceReg': listOf(registrations),
  'html/serviceReg/serviceRegItem': formOf(registrations),
  'html/serviceReg/serviceFlowUp': followUps,
}
