import { onScopeDispose } from 'vue'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { getPhoto } from '@/photos/cardScan'
import { queryInto } from '@/services/page'
import { askNewContact, type NewContact } from './newContact'
import { contactKind } from './people'
import { pickController, type PickerKind, type PickScreen } from './pick.controller'
import type { ContactRow } from './rows'

export interface ContactPick extends PickScreen<ContactRow> {
  /** The pages of a new contact lie over the list and see its screen. */
  contactPickNavigator: PageStack
  /** The new contact; before there is one, the contact that the screen below edits. */
  contactItem?: NewContact
  addContact(): void
}

export function contactPickController(screen: ContactPick): void {
  screen.contactPickNavigator = createStack()
  const accntId = root.ContactCurrentSelectAccntId
  // Taken now: later on `contactItem` is the new contact.
  const edited = screen.contactItem?.id

  function create(more: NewContact = {}): void {
    const { org_id: orgId, postn_id: postnId } = root.user
    screen.contactItem = { acctId: accntId, isEffective: 'Y', orgId, postnId, ...more }
    root.otherModelToContactNavigator = screen.contactPickNavigator
    root.initContactCallback = showNew
    screen.contactPickNavigator.pushPage('html/contact/contact.item')
  }

  const scanCard = () =>
    getPhoto({ navigator: screen.contactPickNavigator, from: 'contact', callback: showNew, id: accntId ?? '' })

  screen.addContact = () => askNewContact(create, root.showScanButton ? [{ text: '扫描名片', run: scanCard }] : [])

  /** Lists the account's contacts anew. The only one is the one that was just made: it is chosen. */
  function showNew(): void {
    const { pickPageInfo } = screen
    queryInto(screen, 'pickPageInfo', { ...pickPageInfo, params: { searchText: '', accntId } }, ({ count, list }) => {
      if (count === '1') screen.tap(list[0]!)
    })
  }

  const kind: PickerKind<ContactRow> = {
    ...contactKind,
    // Nobody is his own superior.
    hides: ({ id }, { purpose }) => purpose === 'selectParContact' && id === edited,
  }
  // Whoever opens the contact page next must not call this screen.
  onScopeDispose(() => {
    if (root.initContactCallback === showNew) root.initContactCallback = undefined
  })
  pickController(screen, kind, ({ count }) => {
    if (count === '0') screen.addContact()
  })
}
