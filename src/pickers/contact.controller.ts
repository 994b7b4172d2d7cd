import { onScopeDispose } from 'vue'
import { openActionSheet, showAlert } from '@/app/alert'
import { GetNum } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { getPhoto } from '@/photos/cardScan'
import { pickContact } from '@/platform/contacts'
import { NotAvailable } from '@/platform/phone'
import { queryPageInfo } from '@/services/page'
import { contactKind } from './people'
import { pickController, type PickerKind, type PickScreen } from './pick.controller'
import type { ContactRow } from './rows'

declare module '@/app/state' {
  interface Shared {
    /** Runs once the contact page has saved the contact that another screen asked for, and that page's stack. */
    initContactCallback: (() => void) | undefined
    otherModelToContactNavigator: PageStack
  }
}

/** A contact's record, as far as the picker fills it. */
export interface NewContact {
  id?: string
  acctId?: string | null
  isEffective?: string
  orgId?: string
  postnId?: string
  comments?: string
  contactsName?: string
  mobilePhone?: string
}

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

  async function fromPhone(): Promise<void> {
    try {
      const chosen = await pickContact()
      if (!chosen) return
      create({ comments: '来自手机通讯录', contactsName: chosen.name, mobilePhone: GetNum(chosen.phones[0] ?? '') })
    } catch (error) {
      if (error instanceof NotAvailable) showAlert('只有app支持此功能，请下载app使用！')
      else console.info('no contact:', error)
    }
  }

  const scanCard = () =>
    getPhoto({ navigator: screen.contactPickNavigator, from: 'contact', callback: showNew, id: accntId ?? '' })

  screen.addContact = () => {
    const ways = [
      { text: '直接创建', run: () => create() },
      { text: '从通讯录获取', run: fromPhone },
      ...(root.showScanButton ? [{ text: '扫描名片', run: scanCard }] : []),
    ]
    openActionSheet('请选择联系人创建方式!', ways.map(({ text }) => text), (index) => void ways[index]?.run())
  }

  /** Lists the account's contacts anew. The only one is the one that was just made: it is chosen. */
  function showNew(): void {
    const { pickPageInfo } = screen
    screen.pickPageInfo = queryPageInfo({ ...pickPageInfo, params: { searchText: '', accntId } }, ({ count, list }) => {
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
