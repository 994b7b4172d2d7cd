import { emit, type AppEvents } from '@/app/events'
import { onContentReady } from './container'
import { openContent } from './menus'

/** The pages behind the codes of the "+" menu, and the event by which each learns that it was opened for a new record. */
export const NEW_PAGES = {
  crmNewAccount: ['html/accnt/accnt.item.main.html', 'rightplusmenuNewAccnt'],
  'vrl-crmNewAccount': ['html/vrl-account/accnt.item.main.html', 'rightplusmenuNewAccnt'],
  crmNewClue: ['html/clue/clue.item.html', 'rightplusmenuNewClue'],
  'vrl-crmNewClue': ['html/vrl-clue/clue.item.html', 'rightplusmenuNewClue'],
  crmNewContact: ['html/contact/contact.item.html', 'rightplusmenuNewContact'],
  'vrl-crmNewContact': ['html/vrl-contact/contact.item.html', 'rightplusmenuNewContact'],
  crmNewActivity: ['html/activity/activity.item.html', 'rightplusmenuNewActivity'],
  crmNewOpty: ['html/opty/opty.item.main.html', 'rightplusmenuNewOpty'],
  vorlaniNewOpty: ['html/opty/vorlani.opty.item.main.html', 'rightplusmenuVorlaniNewOpty'],
  crmNewWorkplan: ['html/workplan/workPlanDetail.html', 'rightplusmenuNewWorkplan'],
  vorlaniNewWorkplan: ['html/workplan/wkPlanDetail.html', 'rightplusmenuVorlaniNewWorkplan'],
  crmNewOrder: ['html/order/order.new.html', 'rightplusmenuNewOrder'],
  crmNewProd: ['html/product/productDetail.html', 'rightplusmenuNewProduct'],
  crmNewQuote: ['html/quote/quoteItem.html', 'rightplusmenuNewQuote'],
  crmNewService: ['html/service/serviceItem.html', 'rightplusmenuNewService'],
} as const

export type NewEvent = (typeof NEW_PAGES)[keyof typeof NEW_PAGES][1] | 'rightplusmenuNewBankAccount'

declare module '@/app/events' {
  /** They carry the record to begin with, where another module has made one. */
  interface AppEvents extends Record<NewEvent, object | undefined> {}
}

/**
 * Shows a record's form in place of the present module. Its way back is `returnTo`: no list lies below it.
 */
export function openNew<E extends keyof AppEvents>(path: string, event: E, record?: object): void {
  const opened = Date.now()
  openContent(path)
  // The page must listen by then, however long it took to load.
  onContentReady(() => setTimeout(() => emit(event, record as AppEvents[E]), Math.max(0, 100 - (Date.now() - opened))))
}
