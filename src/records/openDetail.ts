import { whenLeft, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import '@/pickers/newContact'

declare module '@/app/state' {
  interface Shared {
    /** The record that such a page works on. Once it is saved the server's stands there, after a deletion none. */
    contactItem: object | undefined
    storeItem: object | undefined
    agreementItem: object | undefined
    /** Where the page lies, and what it calls, once, when it has saved or deleted the record; it then takes itself away. */
    otherModelToStoreNavigator: PageStack | undefined
    otherModelToAgrNavigator: PageStack | undefined
    initStoreCallback: (() => void) | undefined
    initAgrCallback: (() => void) | undefined
    /** The record for which such a page was opened: it stays with that one. */
    parentObject: object | undefined
  }
}

/** The pages, and the names by which each is handed its record, its stack and the call. */
const PAGES = {
  contact: ['html/contact/contact.item', 'contactItem', 'otherModelToContactNavigator', 'initContactCallback'],
  store: ['html/store/store.item.main', 'storeItem', 'otherModelToStoreNavigator', 'initStoreCallback'],
  agreement: ['html/wovant_agreement/agreement.item.main', 'agreementItem', 'otherModelToAgrNavigator', 'initAgrCallback'],
} as const

/** Opens a record on the page of its own module. `changed` runs when it was saved or deleted there. */
export function openDetail(kind: keyof typeof PAGES, stack: PageStack, record: object, changed: () => void): void {
  const [path, item, navigator, callback] = PAGES[kind]
  Object.assign(root, { [item]: record, [navigator]: stack, [callback]: changed })
  stack.pushPage(path)
  // Left without a save, it must not be called for the next record that somebody else saves.
  whenLeft(stack, () => {
    if (root[callback] === changed) root[callback] = undefined
  })
}
