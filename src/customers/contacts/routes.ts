/*
 * Ties the contact pages of both editions to loaders that import modules and components on demand.
 */
import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

/**
 * Merges these pages into the app's own Pages type.
 */
declare module '@/app/pages' {
  interface Pages {
    'html/contact/contact.item': undefined
    'html/contact/contact.relation.schame': undefined
    'html/vrl-contact/contact.item': undefined
  }
}

const standard = async () => (await import('./contacts')).contacts
const partner = async () => (await import('./partner')).partnerContacts
/**
 * One form component serves both editions; the module passed beside it makes the difference.
 */
const form = () => import('./form.vue')

export const routes: Routes = {
  'html/contact/contactList': listOf(standard, () => import('./list.vue')),
  'html/contact/contact.item': formOf(standard, form),
  'html/contact/contact.relation.schame': () => import('./relations.vue'),
  'html/vrl-contact/contactList': listOf(partner),
  'html/vrl-contact/contact.item': formOf(partner, form),
}
