/*
 * Lets one list screen show either contacts or scanned business cards. The flag isContact decides
 * whether reload and searchMore go to the module list or to the separate page state in cards. The
 * module controller has to run first, because its methods are wrapped here. Pages of cards pass
 * through unpack, which turns the stored text into fields.
 */
import { on } from '@/app/events'
import { root } from '@/app/state'
import type { Card, CardResult } from '@/photos/cardScan'
import { moduleListController, type ModuleList, type RecordModule } from '@/records/module'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryPageInfo, spliceOne, type PageInfo } from '@/services/page'
import type { Contact } from './contact'

/** A scanned card; the server keeps it as text. */
export interface StoredCard extends CardResult {
  id: string
  /**
   * Gone once unpack has read it; the parsed card then stands in list.
   */
  cardInfo?: string
}

export interface ContactList extends ModuleList<Contact> {
  /** In place of the contacts the scanned cards are on show. */
  isContact: boolean
  cards: PageInfo<StoredCard>
  initBusinessCard(): void
  toItem(card: StoredCard): void
  delById(card: StoredCard): Promise<void>
}

/** Text that is no card must not keep the others from the list. */
function cardOf(text: string): Card {
  const empty: Card = { image: '', lastName: '', firstName: '', companys: [], phones: [], emails: [], addresses: [], url: [] }
  try {
    // The defaults come first, so fields that the text lacks stay empty: {"lastName":"王芳"} still
    // has companys []. An empty text does not parse and ends in the catch.
    return { ...empty, ...(JSON.parse(text) as Partial<Card>) }
  } catch {
    return empty
  }
}

function unpack({ list }: PageInfo<StoredCard>): void {
  for (const row of list) {
    // A row that was unpacked before has list and no cardInfo, so a second pass leaves it alone. A
    // row with neither gets the empty card.
    if (row.cardInfo || !row.list) row.list = cardOf(row.cardInfo ?? '')
    delete row.cardInfo
  }
}

export function contactListController(screen: ContactList, module: RecordModule<Contact>): void {
  screen.isContact = true
  screen.cards = pageInfo('/mobile/contact/queryContactCard')
  moduleListController(screen, module)

  // Taken before they are replaced below; calling them through screen later would make the
  // wrappers call themselves.
  const { initData, reload, searchMore, listNavigator } = screen
  screen.initData = () => {
    screen.isContact = true
    initData()
  }
  // A search for another model leaves the cards on show, and ||= never turns the contacts off.
  on('runsearch', ({ model }) => void (screen.isContact ||= model === module.list.searchModel))
  screen.initBusinessCard = () => {
    screen.isContact = false
    screen.cards = queryPageInfo(screen.cards, unpack)
  }
  screen.reload = () => (screen.isContact ? reload() : screen.initBusinessCard())
  screen.searchMore = () => (screen.isContact ? searchMore() : void (screen.cards = queryNextPageInfo(screen.cards, unpack)))

  screen.toItem = (card) => {
    // Set before the page is pushed. The undefined entries overwrite what an earlier scan may have
    // left on root.
    Object.assign(root, {
      cardScanBackResult: card, cardScanFrom: 'home', cardScanNavigator: listNavigator, cardScanCallback: undefined, cardScanAccountId: undefined,
      cardScanType: undefined,
    })
    listNavigator.pushPage('html/common/card.result')
  }
  screen.delById = async ({ id }) => {
    const deletion = { method: 'GET', path: '/mobile/contact/delCardById', body: { id } } as const
    // The card leaves the list only when the action has succeeded.
    if (await runAction({ ...deletion, done: '已删除.', refused: '删除失败：', failed: '系统错误!' })) screen.cards = spliceOne(screen.cards, id)
  }
}
