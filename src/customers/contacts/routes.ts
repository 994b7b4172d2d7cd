import type { Routes } from '@/app/pages'
import { formOf, listOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages { 'html/vrl-contact/contact.item': undefined }
}

const partner = async () => (await import('./partner')).partnerContacts

export const routes: Routes = {
  'html/vrl-contact/contactList': listOf(partner),
  'html/vrl-contact/contact.item': formOf(partner),
}
