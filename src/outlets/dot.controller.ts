import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { lovPick } from '@/pickers/lovPick'
import { runAction } from '@/services/action'
import { pageInfo, type PageInfo } from '@/services/page'
import { askPosition, openListMap } from '@/services/position'
import { BasicListController, type ListScreen } from '@/shell/basic'
import type { Account } from './account'
import type { AccountList } from './lists'

/** The levels of the address filter. A level is chosen among the places of the one above it. */
export const AREAS = [
  { level: 'province', above: 'country', places: 'lov_Province', title: '省/直辖市', open: '选择省', missing: '请选择国家' },
  { level: 'city', above: 'province', places: 'lov_City', title: '市', open: '选择市', missing: '请选择省' },
  { level: 'district', above: 'city', places: 'lov_County', title: '区', open: '选择区', missing: '请选择市' },
] as const

/** A list of outlets or KA stores. The pages of its records and maps, which lie on its stack, read it too. */
export interface DotList extends ListScreen {
  dotPageInfo: PageInfo<Account>
  /** The record opened last. */
  dotItem: Account | undefined
  currentType: Account['acctType']
  currentNavigator: PageStack
  dotAddressInfo: Record<'country' | 'province' | 'city' | 'district', string>
  chooseArea(area: (typeof AREAS)[number]): void
  goToListMap(): void
  /** Takes the topmost page away and loads the list anew. */
  backToList(): void
}

export function dotController(screen: DotList, list: AccountList): void {
  screen.currentNavigator = createStack()
  screen.currentType = list.acctType
  screen.currentvalue = list.title
  if (list.server) serverList(screen, list, list.server)
  else storedList(screen, list)
  screen.initData()
}

function serverList(screen: DotList, list: AccountList, server: string): void {
  const stack = screen.currentNavigator
  screen.security = 'my'
  screen.dotPageInfo = pageInfo(`${server}/queryAllAcctPage`, {
    acctType: list.acctType,
    ...(list.ofDealer && { acctParentId: root.user.acctId }),
  })
  BasicListController(screen, {
    currentDataVar: 'dotPageInfo',
    currentItemDataVar: 'dotItem',
    currentsearchModel: 'dotList',
    ItemPagePath: list.item,
  })
  // The rows of the list are not whole records.
  screen.gotoItemPage = async (_stack, row) => {
    const { id } = row as Account
    const reply = await runAction<Account>({
      method: 'GET',
      path: `${server}/queryById`,
      body: { id },
      refused: '请求失败：',
      failed: '请求异常',
    })
    if (!reply) return
    screen.dotItem = reply.result
    stack.pushPage(list.item)
  }
  screen.newItemPage = () => (list.creates === 'nearby' ? openNearby(stack) : stack.pushPage('html/dot/dot.item.new'))
  screen.goToListMap = () => openListMap(stack)
  screen.backToList = () => {
    stack.popPage()
    screen.initData()
  }
  if (list.byArea) filterByArea(screen)
}

/** New outlets are looked for around the phone. */
async function openNearby(stack: PageStack): Promise<void> {
  const position = await askPosition('定位失败，请检查网络设置')
  if (!position) return
  const { longitude, latitude, addr, country, province, city, district } = position
  root.queryDotParams = {
    security: 'my',
    acctType: root.user.appId === 'qz' ? 'Store' : 'KAStore',
    myLongitude: longitude,
    myLatitude: latitude,
    distance: '',
    address: addr,
    country,
    province,
    city,
    district,
  }
  stack.pushPage('html/dot/dot.baidu.map')
}

function filterByArea(screen: DotList): void {
  screen.dotAddressInfo = { country: '中国', province: '', city: '', district: '' }
  const area = screen.dotAddressInfo
  screen.chooseArea = ({ level, above, places, title, missing }) => {
    if (isEmpty(area[above])) return showAlert(missing)
    lovPick('address', screen.currentNavigator, root[places], title, `dotAddressInfo.${level}`, area[above])
  }
  // In this order: the places below a changed one are gone before the list is loaded, once.
  watch(() => area.province, () => Object.assign(area, { city: '', district: '' }))
  watch(() => area.city, () => (area.district = ''))
  watch([() => area.province, () => area.city, () => area.district], ([province, city, district]) => {
    const now = screen.dotPageInfo
    now.params = { ...now.params, province, city, district }
    screen.initData()
  })
}

/** The accounts that the phone keeps for work without a network: all at once, to be looked at only. */
function storedList(screen: DotList, list: AccountList): void {
  const stack = screen.currentNavigator
  screen.currentsearchModel = ''
  screen.dotPageInfo = pageInfo('')
  screen.initData = async () => {
    const { queryAccntData } = await import('@/offline/queries')
    try {
      const rows = (await queryAccntData(list)) as Account[]
      Object.assign(screen.dotPageInfo, { list: rows, endMessage: rows.length ? `${rows.length}条 ,加载完毕` : '无记录' })
    } catch (failure) {
      showAlert((failure as Error).message)
    }
  }
  screen.reload = screen.initData
  screen.searchMore = () => undefined
  screen.gotoItemPage = (_stack, row) => {
    screen.dotItem = row as Account
    stack.pushPage(list.item)
  }
  // Nothing can have changed meanwhile, so the list stays where it was.
  screen.backToList = () => stack.popPage()
}
