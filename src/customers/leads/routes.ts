import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/clue/clue.item': undefined
    'html/vrl-clue/clue.item': undefined
  }
}

const standard = async () => (await import('./leads')).leads
const partner = async () => (await import('./partner')).partnerLeads
const form = () => import('./form.vue')

export const routes: Routes = {
  'html/clue/clue': listOf(standard),
  'html/clue/clue.item': formOf(standard, form),
  'html/vrl-clue/clue': listOf(partner),
  'html/vrl-clue/clue.item': formOf(partner, form),
}
