import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { onContentReady } from '@/navigation/container'
import { openContent } from '@/navigation/menus'

/** The pages behind the codes of the "+" menu, and the event by which each learns that it was opened from there. */
const NEW_PAGES = {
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

type NewEvent = (typeof NEW_PAGES)[keyof typeof NEW_PAGES][1]

declare module '@/app/events' {
  interface AppEvents extends Record<NewEvent, undefined> {}
}

const isNewPage = (code: string): code is keyof typeof NEW_PAGES => Object.hasOwn(NEW_PAGES, code)

export async function clickItem(code: string): Promise<void> {
  if (code === 'crmCardScan' || code === 'bankCardScan') {
    const { getPhoto } = await import('@/photos/cardScan')
    return getPhoto({ navigator: root.IndexNavigator, from: 'home', ...(code === 'bankCardScan' && { type: 'bank' }) })
  }
  if (!isNewPage(code)) return showAlert('功能尚未开放，敬请期待！')
  const [path, event] = NEW_PAGES[code]
  const opened = Date.now()
  openContent(path)
  // The page must listen by then, however long it took to load.
  onContentReady(() => setTimeout(() => emit(event), Math.max(0, 100 - (Date.now() - opened))))
}
