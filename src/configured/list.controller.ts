import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { HttpFailure } from '@/services/http'
import { getId } from '@/services/ids'
import { getlov } from '@/services/lov'
import { loaded, pageInfo, spliceOne, type PageInfo } from '@/services/page'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { bySeq, businessUrl, getExtConfig, getText, type ConfItem } from './crmServer'
import type { ConfRecord } from './recordPickers'
import { template, type Draw } from './template'

type Slot = `replace${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9}`

/** An element of a list, as the CRM web server describes it. */
export interface ListItem extends ConfItem, Partial<Record<Slot, string>> {
  /** Value of a field in new records. */
  default?: unknown
}

/** The list of a configured module. The page of its records lies on its stack and reads it too. */
export interface ExtList extends ListScreen {
  extListNavigator: PageStack
  extPageInfo: PageInfo<ConfRecord>
  defaults: Record<string, unknown>
  /** The record opened last. */
  extItem: ConfRecord
  extConfigOptions: { moduleName: string }
  showAddBtn: boolean
  showSearchBtn: boolean
  /** Draws the content of a row. */
  drawRow: (row: ConfRecord) => ReturnType<Draw>
}

const BROKEN = '页面加载异常!请重试!'
const DEFAULT_TEMPLATE: ListItem = { type: 'templateUrl', name: '/template/extList.html', replace1: 'id', replace2: 'id' }

/** Puts the fields that the list shows into the first place that its row template keeps for each. */
export function fillSlots(markup: string, item: ListItem): string {
  return Array.from({ length: 10 }, (_, i) => `replace${i}` as Slot).reduce((text, slot) => {
    const value = item[slot]
    if (!value) return text
    return text.replace(slot, () => (/getlov|\|/.test(value) ? value : `item.${value}`))
  }, markup)
}

export function extListController(screen: ExtList): void {
  const module = root.currentMenu?.code ?? ''
  Object.assign(screen, {
    extListNavigator: createStack(),
    extPageInfo: pageInfo<ConfRecord>(''),
    defaults: {},
    extConfigOptions: { moduleName: module },
    showAddBtn: false,
    showSearchBtn: false,
  } satisfies Partial<ExtList>)
  BasicListController(screen, {
    currentDataVar: 'extPageInfo',
    currentItemDataVar: 'extItem',
    currentsearchModel: 'extList',
    ItemPagePath: 'html/ext/ext.item',
  })
  const { reload, gotoItemPage } = screen
  let isBuilt = false

  async function load() {
    await build()
    if (isBuilt) screen.initData()
    // An empty list that can be asked for again.
    else Object.assign(screen.extPageInfo, loaded(true))
  }

  async function build() {
    showWaitModal('页面加载中,请稍后')
    const items = await getExtConfig<ListItem>(`${module}List`).catch(() => undefined)
    hideWaitModal()
    if (!items) return showAlert(BROKEN)
    if (!Array.isArray(items)) return
    const named = items.find(({ type }) => type === 'templateUrl')
    if (!named) return showAlert(BROKEN)
    const item = isEmpty(named.replace1) ? DEFAULT_TEMPLATE : named
    try {
      const markup = await getText(item.name ?? '')
      const draw = template(fillSlots(markup, item))
      configure(items)
      // A row's expressions call it `item`, and see the list's own fields too.
      screen.drawRow = (row) => draw({ state: Object.create(screen, { item: { value: row } }) as object, published: { getlov } })
      isBuilt = true
    } catch (error) {
      console.warn(error)
      // Only the template was asked for here.
      showAlert(error instanceof HttpFailure ? `请求异常:${error.message}` : BROKEN)
    }
  }

  function configure(items: ListItem[]) {
    const of = (type: string) => bySeq(items.filter((item) => item.type === type))
    const buttons = of('button').map(({ name }) => name)
    const pages = of('pageInfo').map(({ url }) => {
      if (!url) throw new Error('a list without an address')
      return businessUrl(url)
    })
    screen.extPageInfo.url = pages.at(-1) ?? ''
    screen.defaults = Object.fromEntries(of('newItemDefault').map((item) => [item.name, item.default]))
    screen.showAddBtn = buttons.includes('add')
    screen.showSearchBtn = buttons.includes('search')
  }

  screen.reload = () => (isBuilt ? reload() : void load())
  screen.newItemPage = (stack) => gotoItemPage(stack, { id: getId(), dataOperationType: 'new', ...screen.defaults })
  on('extSaveRecord', () => screen.initData())
  on('extDeleteRecord', ({ id }) => (screen.extPageInfo = spliceOne(screen.extPageInfo, id)))
  void load()
}
