import { openActionSheet, showAlert } from '@/app/alert'
import { GetNum } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { pickContact } from '@/platform/contacts'
import { NotAvailable } from '@/platform/phone'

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

async function fromPhone(create: (more: NewContact) => void): Promise<void> {
  try {
    const chosen = await pickContact()
    if (!chosen) return
    create({ comments: '来自手机通讯录', contactsName: chosen.name, mobilePhone: GetNum(chosen.phones[0] ?? '') })
  } catch (error) {
    if (error instanceof NotAvailable) showAlert('只有app支持此功能，请下载app使用！')
    else console.info('no contact:', error)
  }
}

/** Asks how a new contact is to be made. One from the phone's own contacts begins with the name and number there. */
export function askNewContact(create: (more?: NewContact) => void, more: { text: string; run: () => unknown }[] = [], title = '请选择联系人创建方式!'): void {
  const ways = [{ text: '直接创建', run: () => create() }, { text: '从通讯录获取', run: () => fromPhone(create) }, ...more]
  openActionSheet(title, ways.map(({ text }) => text), (index) => void ways[index]?.run())
}
