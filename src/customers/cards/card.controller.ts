import { openActionSheet, showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { reasonOf } from '@/app/helpers'
import { root, stillOpen } from '@/app/state'
import { passes } from '@/forms/checks'
import { NEW_PAGES, openNew } from '@/navigation/newRecords'
import { getPhoto, type CardResult } from '@/photos/cardScan'
import { saveContact } from '@/platform/contacts'
import { NotAvailable } from '@/platform/phone'
import { SAVE } from '@/records/module'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { bankCustomerOf, customerOf, entryOf, personOf } from './card'

export interface CardScreen {
  fulldata: CardResult
  /** Offers what can be made of the card. */
  button(): void
  back(): void
}

type Mark = 'isAddressBook' | 'isContact' | 'isAccount'

export function cardController(screen: CardScreen): void {
  // Taken now: the next scan brings its own.
  const { cardScanNavigator: stack, cardScanFrom: from, cardScanCallback: saved, cardScanAccountId: acctId, cardScanType: type } = root
  const isOpen = stillOpen()
  /** Kept over several attempts, so that a lost answer leaves one record and one picture. */
  let ids: Record<string, string> = {}
  let sentPictures = new Set<string>()
  const idOf = (name: string) => (ids[name] ??= getId())
  /** Stored once: what follows needs the id that the first storing brings. */
  let storing = Promise.resolve()

  function show(card: CardResult) {
    screen.fulldata = card
    ids = {}
    sentPictures = new Set()
  }
  show(root.cardScanBackResult!)
  root.cardScanBackResult = undefined
  on('cardResultReScan', show)

  function record(mark: Mark) {
    const card = screen.fulldata
    card[mark] = 'Y'
    storing = storing.then(async () => {
      const { id, list, ...marks } = card
      // Where an earlier storing has failed, its mark goes along.
      const body = id ? { id, [mark]: 'Y' } : { cardInfo: JSON.stringify(list), ...marks }
      const reply = await runAction<string>({ path: '/mobile/contact/contactCardInsert', about: card, body, mask: false, failed: '系统错误！' })
      if (reply) card.id = reply.result
    })
  }

  async function savePicture(parentid: string): Promise<boolean> {
    if (sentPictures.has(parentid)) return true
    const body = { module: 'contact', parentid, url: screen.fulldata.list.image }
    const isSent = Boolean(await runAction({ path: '/mobile/image/upsert', about: parentid, body, refused: SAVE.refused, failed: SAVE.failed }))
    if (isSent) sentPictures.add(parentid)
    return isSent
  }
  const send = async (path: string, body: object) => {
    const reply = await runAction<object>({ path, about: screen.fulldata, body, refused: SAVE.refused, failed: SAVE.failed })
    return isOpen() ? reply : undefined
  }
  const backToOpener = () => {
    stack.popPage()
    saved?.()
  }

  async function saveAddressBook() {
    showWaitModal()
    try {
      await saveContact(entryOf(screen.fulldata.list))
      showAlert('保存成功')
      record('isAddressBook')
    } catch (error) {
      showAlert(error instanceof NotAvailable ? '只有app支持此功能，请下载app使用！' : `保存失败:${reasonOf(error)}`)
    } finally {
      hideWaitModal()
    }
  }

  async function insertContact() {
    const person = { ...personOf(screen.fulldata.list), id: idOf('contact'), ...(acctId && { acctId }), contactSource: 'card' }
    if (!(await savePicture(person.id))) return
    const reply = await send('/mobile/contact/contactsInsertOrUpdate', person)
    if (!reply) return
    if (from === 'home') openNew(...NEW_PAGES.crmNewContact, reply.result)
    else backToOpener()
    record('isContact')
    showAlert(SAVE.done)
  }

  async function insertAccntAndContact() {
    const made = customerOf(screen.fulldata.list)
    if (!passes(made, [{ field: 'accntName', text: '请输入客户名称!' }])) return
    const customer = { ...made, accntId: idOf('customer'), contactId: idOf('its contact') }
    if (!(await savePicture(customer.contactId))) return
    const reply = await send('/mobile/account/cardScanNewAccount', customer)
    if (!reply) return
    openNew(...NEW_PAGES['vrl-crmNewAccount'], reply.result)
    record('isAccount')
    showAlert(SAVE.done)
  }

  async function saveBankAccount() {
    const reply = await send('/mobile/BankAccnt/upsert', { ...bankCustomerOf(screen.fulldata.list), id: idOf('bank customer') })
    if (!reply) return
    if (from === 'home') openNew('html/banking_account/bankAccntItemMain', 'rightplusmenuNewBankAccount', reply.result)
    else backToOpener()
    showAlert(SAVE.done)
  }

  /** Each once for a card that is stored. */
  const once = (text: string, mark: Mark, save: () => Promise<void>) => ({
    text,
    async run() {
      // Whether it is stored matters only for what was done already.
      if (screen.fulldata[mark] === 'Y') await storing
      const { id, [mark]: isDone } = screen.fulldata
      if (id && isDone === 'Y') showAlert('您已经执行过该操作.')
      else await save()
    },
  })
  const standard = [
    once('保存到通讯录', 'isAddressBook', saveAddressBook), once('保存为联系人', 'isContact', insertContact), once('保存为客户', 'isAccount', insertAccntAndContact),
  ]
  const again = { text: '重新拍摄', run: async () => getPhoto('reScan') }
  const run = oneAtATime((way: { run: () => Promise<unknown> }) => way.run())

  screen.button = () => {
    const ways = type === 'bank' ? [{ text: '保存为客户', run: saveBankAccount }, again] : [...standard, ...(screen.fulldata.id ? [] : [again])]
    openActionSheet('选择您需要的操作!', ways.map(({ text }) => text), (index) => ways[index] && void run(ways[index]))
  }
  screen.back = () => stack.popPage()
}
