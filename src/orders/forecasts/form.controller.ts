import { toRaw, watch } from 'vue'
import { showAlert } from '@/app/alert'
import { compDateEqual, getNowDateShort, getNowDateShortn, isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { closeKeypad, isTyped } from '@/components/Keypad'
import { settle } from '@/goods/keypadPick'
import { unitText } from '@/goods/lines'
import { count, isNone } from '@/goods/quantities'
import { goHome } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryPageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import { isLocked, lineOf, prepare, recall, type ForecastRow, type SavedForecast } from './forecasts'

interface Forecast {
  id: string
  forecastDate: string
  deliveryDate: string
  /** The class of products; empty for all. */
  descTypeBill: string
  /** The products are in view. */
  showmore: boolean
}

export interface ForecastForm {
  forecastItem: Forecast
  forecastNewNavigator: PageStack
  forecastProdPageInfo: PageInfo<ForecastRow>
  /** What was forecast of the product tapped last. */
  forecastProductInfo: [label: string, text: string][]
  chooseClass(): Promise<void>
  /** Shows what was forecast of the product before; the counts of the one before it are settled. */
  selectRow(row: ForecastRow): Promise<void>
  searchMore(): void
  reload(): void
  submit(): Promise<void>
}

export function directForecastNewController(screen: ForecastForm): void {
  const isFresh = root.user.marketingCenterType === 'FreshSalesCenter'
  screen.forecastItem = {
    id: '', forecastDate: getNowDateShort(), deliveryDate: getNowDateShortn(3), descTypeBill: isFresh ? '鲜奶' : '', showmore: true,
  }
  screen.forecastNewNavigator = createStack()
  screen.forecastProdPageInfo = pageInfo('/qz/product/queryForecastProdPage')
  /** What was saved for the delivery day; nothing until that is known. */
  let saved: SavedForecast[] | undefined
  let selected: ForecastRow | undefined

  screen.reload = () => {
    closeKeypad()
    saved = selected = undefined
    screen.forecastProductInfo = earlier()
    const { descTypeBill } = screen.forecastItem
    screen.forecastProdPageInfo.params = { descTypeBill, marketingCenter: root.user.marketingCenterType }
    screen.forecastProdPageInfo = queryPageInfo(screen.forecastProdPageInfo, arrived(0))
  }
  screen.searchMore = () => {
    screen.forecastProdPageInfo = queryNextPageInfo(screen.forecastProdPageInfo, arrived(screen.forecastProdPageInfo.list.length))
  }

  const arrived = (from: number) => ({ list }: PageInfo<ForecastRow>) => {
    prepare(list.slice(from))
    void findSaved()
  }

  /** Answers whether it is known now. */
  async function findSaved(): Promise<boolean> {
    const { forecastDate: created, deliveryDate } = screen.forecastItem
    if (isEmpty(deliveryDate)) return false
    const reply = await runQuery<SavedForecast[] | null>({
      name: 'directForecastNew', path: '/mobile/directForecast/queryDirectProd', params: { created, deliveryDate, submitter: root.user.name },
      refused: '获取失败：', failed: '获取失败',
    })
    // Another day may have been chosen meanwhile.
    if (!reply || deliveryDate !== screen.forecastItem.deliveryDate) return false
    saved = reply.result ?? []
    for (const row of screen.forecastProdPageInfo.list) {
      const line = savedOf(row)
      if (line) recall(row, line)
    }
    return true
  }
  const savedOf = ({ id }: ForecastRow) => saved?.find(({ prodId }) => prodId === id)

  screen.chooseClass = async () => {
    const descLogisBill = root.user.marketingCenterType === 'NormalSalesCenter' ? '常温' : '保鲜'
    const { descTypeBill } = screen.forecastItem
    const chosen = await pick(
      'html/directForecast/select.product.type', screen.forecastNewNavigator, { currentSelectOrderTypeSmall: descTypeBill }, { descLogisBill },
    )
    if (chosen === undefined) return
    screen.forecastItem.descTypeBill = chosen?.descTypeBill ?? ''
    screen.reload()
  }

  screen.selectRow = async (row) => {
    if (!row.id || row === selected) return
    // The keys must not go on writing into counts that are settled.
    if (!isTyped(row, 'prodNum') && !isTyped(row, 'prodSubNum')) closeKeypad()
    if (selected) settle(selected)
    selected = row
    screen.forecastProductInfo = earlier()
    const reply = await runQuery<Record<string, unknown> | null>({
      path: '/mobile/directForecast/queryDirectForecastIndex', params: { prodId: row.id, deliveryDate: screen.forecastItem.deliveryDate },
      // The next count can be typed meanwhile.
      mask: false, refused: '请求失败：', failed: '请求异常失败',
    })
    if (reply && row === selected) screen.forecastProductInfo = earlier(reply.result ?? undefined)
  }

  screen.submit = async () => {
    const { forecastDate, deliveryDate, descTypeBill } = screen.forecastItem
    if (isEmpty(forecastDate)) return showAlert('请选择预报日期')
    if (isEmpty(deliveryDate)) return showAlert('请选择送货日期')
    if (!compDateEqual(deliveryDate, forecastDate)) return showAlert('送货日期必须大于预报日期')
    // Without knowing it, products forecast before would be forecast twice.
    if (!saved && !(await findSaved())) return
    const picked = screen.forecastProdPageInfo.list.filter((row) => row.selectFlag || !isNone(row))
    if (!picked.length) return showAlert('请添加产品')
    for (const row of picked) {
      if (!isLocked(row)) settle(row)
      // Its answer may get lost: set to 0 afterwards, it still has to be sent.
      row.selectFlag = true
    }
    const { postn_id: postnId, org_id: orgId, name: submitter } = root.user
    const body = picked.map((row) => ({ ...lineOf(toRaw(row), savedOf(row)), deliveryDate, descTypeBill, postnId, orgId, submitter }))
    // Products of another class, or for another day, are asked for anew: they are no correction of these.
    const reply = await runAction({ path: '/mobile/directForecast/batchInsert', about: saved!, body, refused: '提交失败：', failed: '系统错误!' })
    if (!reply) return
    goHome()
    showAlert('提交成功')
  }

  watch(() => screen.forecastItem.deliveryDate, screen.reload)
  screen.reload()
}

function earlier(reply: Record<string, unknown> = {}): ForecastForm['forecastProductInfo'] {
  const text = (when: string) => {
    const [big, small] = [count(reply[`${when}ForecastNumMax`]), count(reply[`${when}ForecastNumMin`])]
    return big || small ? `${big}${unitText(reply.maxunit)}${small}${unitText(reply.minunit)}` : ''
  }
  return [['昨日：', text('yes')], ['周环比：', text('lastWeek')], ['周平均：', text('avgWeek')]]
}
