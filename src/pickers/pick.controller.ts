import { toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { isEmpty, reasonOf } from '@/app/helpers'
import type { Line } from '@/components/rowLines'
import { http } from '@/services/http'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { takeLaunch } from './protocol'

/** The mark of the row by which the user chooses nothing. */
export const NONE = '不选择'

/** What a picker's queries and rows depend on. */
export interface Opening {
  /** What the row is chosen for. */
  purpose: string
  /** Data of the pushed page. */
  data: Record<string, string> | undefined
  /** The screen that the picker lies on. */
  host: Host
  /** Missing at the first load. */
  searchText?: string
}

/** Fields that pickers read from the screen below them. */
interface Host {
  /** Only this dealer's outlets are offered. */
  carOrderAcctId?: string
}

export interface PickerKind<Row extends object = object> {
  title: string | (() => string)
  path: string | (() => string)
  /** The query's filters; a search adds its text. */
  params?(opening: Opening): Record<string, unknown>
  /** The name under which the list is searched. Without it there is no search. */
  searchModel?: string
  /**
   * Loads all at once, in place of pages, and says what a refusal is told with; silent without it. An entry
   * without a key chooses nothing.
   */
  whole?: { refused?: string }
  /** Rows that the phone itself has, in place of the server's. */
  local?(): Row[] | Promise<Row[]>
  /** What stands below rows that are all there at once. */
  footer?(count: number): string
  /** The first page is all there is. */
  onePage?: true

  /** The field by which a row is chosen; `id` by default. */
  key?: keyof Row & string
  /** What is marked when the picker opens; null marks the row "不选择". */
  current?(): unknown
  /** The field that `current` is compared with, where it isn't the key. */
  currentKey?: keyof Row & string

  /** Offers to choose nothing. */
  none?: { text?: string; answer?: Row; isShown?(rows: Row[]): boolean }
  /** Rows that are not offered. */
  hides?(row: Row, opening: Opening): boolean
  /** What a row shows, the most telling first. */
  shows(row: Row): Line[]
  /** Rows stand below the first letters of their names. */
  letters?: true

  /** A tap answers; or marks until the user confirms; or ticks one of several; or does nothing. */
  tap?: 'mark' | 'tick' | 'nothing'
  /** Of the rows that can be ticked only one is, and it stays so. */
  one?: true
  /** Which rows are answered when the user confirms, where that is told by more than a tick. There may be none. */
  takes?(row: Row): boolean
  /** Texts of its own: on the button that confirms, and for a user who has chosen nothing. */
  texts?: { confirm?: string; nothing?: string }
  /** Shows rows only once the user has searched. */
  waits?: true
  /** Carries the caller's choice over to rows that have just arrived. */
  arrived?(rows: Row[], opening: Opening): void
  /** The record that is answered in place of the row; none when it can't be had. */
  fetch?(row: Row): Promise<Row | undefined>
}

/** Keeps the row type within the table that the descriptor stands in. */
export const picker = <Row extends object>(kind: PickerKind<Row>): PickerKind => kind as unknown as PickerKind

export interface PickScreen<Row extends object = object> {
  pageData?: object
  title: string
  pickPageInfo: PageInfo<Row>
  /** The key of the marked row, or `NONE`. */
  pickMaping: unknown
  rows(): Row[]
  offersNone(): boolean
  isMarked(row: Row): boolean
  tap(row: Row): void
  chooseNone(): void
  confirm(): void
  back(): void
  reload(): void
  searchMore(): void
}

/** Without data of its own a page would see that of the screen below. */
const ownData = (screen: Pick<PickScreen, 'pageData'>) =>
  Object.hasOwn(screen, 'pageData') ? (screen.pageData as Opening['data']) : undefined

const textOf = (text: string | (() => string)) => (typeof text === 'string' ? text : text())

/** The parts of a line that have something to say. */
export const joined = (separator: string, ...parts: unknown[]): string => parts.filter((text) => !isEmpty(text)).join(separator)

export const PLEASE_CHOOSE = '请选择您所需要的数据.'

/** A row of a picker for several rows. */
export interface Ticked {
  click?: boolean
}

export function pickController<Row extends object>(
  screen: PickScreen<Row> & Host,
  kind: PickerKind<Row>,
  firstLoad?: (info: PageInfo<Row>) => void,
): void {
  const launch = takeLaunch()
  const opening: Opening = { purpose: launch.purpose, data: ownData(screen), host: screen }
  const key = kind.key ?? ('id' as keyof Row & string)
  const list = () => screen.pickPageInfo.list as Row[]
  let isPreset = true

  screen.title = textOf(kind.title)
  screen.pickMaping = kind.current?.() ?? (kind.none && NONE)

  function load(info: PageInfo<Row>, then?: (info: PageInfo<Row>) => void): void {
    if (kind.whole || kind.local) return void loadWhole(info)
    queryInto(screen, 'pickPageInfo', info, (page) => {
      kind.arrived?.(page.list, opening)
      // The user may have gone back while it loaded.
      if (launch.isOpen()) then?.(page)
    })
  }

  async function loadWhole(info: PageInfo<Row>): Promise<void> {
    screen.pickPageInfo = { ...info, list: [], endMessage: '' }
    const found = await (kind.local ? readLocal(kind.local) : fetchWhole<Row>(info, kind.whole?.refused))
    const rows = found ?? []
    screen.pickPageInfo.hasFailed = !found
    screen.pickPageInfo.list = rows
    screen.pickPageInfo.endMessage = rows.length ? (kind.footer?.(rows.length) ?? '') : '无记录'
  }

  const query = () => {
    const { searchText } = opening
    return pageInfo<Row>(textOf(kind.path), { ...kind.params?.(opening), ...(searchText !== undefined && { searchText }) })
  }

  const answer = async (row: Row) => {
    const record = kind.fetch ? await kind.fetch(toRaw(row)) : toRaw(row)
    if (record) launch.answer(record)
  }

  screen.rows = () => (kind.hides ? list().filter((row) => !kind.hides!(row, opening)) : list())
  screen.offersNone = () => Boolean(kind.none && (kind.none.isShown?.(list()) ?? true))
  screen.isMarked = (row) =>
    kind.tap === 'tick'
      ? Boolean((row as Ticked).click)
      : String(row[(isPreset && kind.currentKey) || key]) === String(screen.pickMaping)

  screen.tap = (row) => {
    if (kind.tap === 'tick') {
      const isTicked = kind.one || !(row as Ticked).click
      if (kind.one) for (const each of list()) (each as Ticked).click = false
      ;(row as Ticked).click = isTicked
      return
    }
    isPreset = false
    screen.pickMaping = row[key]
    if (kind.tap !== 'mark') screen.confirm()
  }
  screen.chooseNone = () => {
    screen.pickMaping = NONE
    if (kind.tap !== 'mark') screen.confirm()
  }
  screen.confirm = () => {
    if (kind.takes) return launch.answer(list().filter(kind.takes).map(toRaw))
    if (kind.tap === 'tick') {
      const ticked = list().filter((row) => (row as Ticked).click)
      return ticked.length ? launch.answer(ticked.map(toRaw)) : showAlert(kind.texts?.nothing ?? PLEASE_CHOOSE)
    }
    const choosesNone = screen.pickMaping === NONE || (kind.whole && isEmpty(screen.pickMaping))
    if (choosesNone) return launch.answer(kind.none?.answer ?? null)
    const row = isEmpty(screen.pickMaping) ? undefined : list().find((each) => each[key] === screen.pickMaping)
    return row ? void answer(row) : showAlert(kind.texts?.nothing ?? PLEASE_CHOOSE)
  }

  screen.back = launch.close
  screen.reload = () => load(query())
  screen.searchMore = () => {
    // Rows that were there already keep what the user has chosen since.
    const from = list().length
    screen.pickPageInfo = queryNextPageInfo(screen.pickPageInfo as PageInfo<Row>, (page) => kind.arrived?.(page.list.slice(from), opening))
  }
  on('runsearch', ({ model, searchText }) => {
    if (!kind.searchModel || model !== kind.searchModel) return
    opening.searchText = searchText
    load(query())
  })
  if (kind.waits) screen.pickPageInfo = query()
  else load(query(), firstLoad)
}

async function readLocal<Row>(local: () => Row[] | Promise<Row[]>): Promise<Row[] | undefined> {
  try {
    return await local()
  } catch (error) {
    showAlert(reasonOf(error))
    return undefined
  }
}

/** A short list that comes all at once; nothing when it could not be had. */
async function fetchWhole<Row>({ url, params }: PageInfo<Row>, refused?: string): Promise<Row[] | undefined> {
  showWaitModal()
  try {
    const reply = await http.get<Row[] | null>(url, params)
    if (reply.success) return reply.result ?? []
    if (refused) showAlert(refused + (reply.message ?? ''))
  } catch {
    showAlert('系统错误!')
  } finally {
    hideWaitModal()
  }
  return undefined
}
