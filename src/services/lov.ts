import { showAlert } from '@/app/alert'
import { getNowDateLong, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { getItem, readJson, removeItem, setItem, type StorageKey } from '@/platform/storage'
import { http, type HttpFailure } from './http'
import { hideWaitModal, showWaitModal } from './waitMask'

/** An entry of one of the server's value lists. */
export interface Lov {
  id?: string
  type: string
  /** The stored code. */
  val: string
  /** What the user reads. */
  name: string
  /** In a dependent list: the value of the entry above. */
  parentName?: string
  seq?: number
}

/** A country, province, city or county; its name is also what records store. */
export interface Region {
  t: 'Country' | 'State' | 'City' | 'County'
  n: string
  /** The name of the region it belongs to. */
  p: string
}

interface Brand {
  brand: string
  series: string
}

interface DirectOrderType {
  orderTypeCode: string
  orderTypeVal: string
  orderMainType: string
}

type Groups<T> = Record<string, T[] | undefined>

declare module '@/app/state' {
  interface Shared {
    /** The value lists by their code. */
    lov: Groups<Lov>
    lov_Country: Region[]
    lov_Province: Region[]
    lov_City: Region[]
    lov_County: Region[]
    /** Competitor goods and shelf-share goods by brand. */
    cg: Groups<Brand>
    sos: Groups<Brand>
    /** When the lists were last refreshed. */
    lastloadTime: string
  }
}

Object.assign(root, { lov: {}, cg: {}, sos: {}, lov_Country: [], lov_Province: [], lov_City: [], lov_County: [] })
root.lastloadTime = getItem('Quor_Last_downloadData_time')

/** The text of a stored code; the code itself where the lists don't know it. */
export function getlov(code: unknown, type: string): string | undefined {
  if (isEmpty(code)) return undefined
  return root.lov[type]?.find((entry) => entry.val === code)?.name ?? String(code)
}

/** The code behind a text; the text itself where the lists don't know it. */
export const getlovName = (name: string, type: string): string =>
  root.lov[type]?.find((entry) => entry.name === name)?.val ?? name

function groupBy<T>(rows: T[], name: keyof T): Groups<T> {
  const groups: Record<string, T[]> = {}
  for (const row of rows) (groups[String(row[name])] ??= []).push(row)
  return groups
}

function useAddresses(rows: Region[] | null): void {
  const level = (t: Region['t']) => Object.freeze((rows ?? []).filter((row) => row.t === t)) as Region[]
  root.lov_Country = level('Country')
  root.lov_Province = level('State')
  root.lov_City = level('City')
  root.lov_County = level('County')
}

interface List {
  /** The server's name for it in the reply that tells what changed. */
  change: string
  path: string
  params?: Record<string, unknown>
  key: StorageKey
  /** Puts the rows where the screens read them; throws when they are none. */
  use(rows: never[]): void
  /** What the screens read. */
  shown(): object
}

const BRANDS = '/qz/brandProd/queryAll'
const ADDRESSES: List = {
  change: 'ADDRESS',
  path: '/base/address/queryAddress',
  key: 'Quor_AddressValue_json_string',
  use: useAddresses,
  shown: () => root.lov_Province,
}
const VALUES: List = {
  change: 'LOV',
  path: '/base/staticvalue/queryAll',
  key: 'Quor_StaticValue_json_string',
  // Frozen: thousands of rows that nobody edits need not be watched.
  use: (rows: Lov[]) => (root.lov = Object.freeze(groupBy(rows, 'type'))),
  shown: () => root.lov,
}
const SHELF: List = {
  change: 'SOS',
  path: BRANDS,
  params: { type: 'sos' },
  key: 'Quor_SOS_json_string',
  use: (rows: Brand[]) => (root.sos = groupBy(rows, 'brand')),
  shown: () => root.sos,
}
const COMPETITORS: List = {
  change: 'CG',
  path: BRANDS,
  params: { type: 'vie' },
  key: 'Quor_CG_json_string',
  use: (rows: Brand[]) => (root.cg = groupBy(rows, 'brand')),
  shown: () => root.cg,
}
const BY_NAME = { address: ADDRESSES, lov: VALUES, sos: SHELF, cg: COMPETITORS }
const LISTS = Object.values(BY_NAME)

type Outcome = 'done' | 'refused' | 'failed'
const underWay = new Map<List, Promise<Outcome>>()

/** Fetches a list, shows it and keeps it. Whoever asks meanwhile waits for the same one. */
function download(list: List): Promise<Outcome> {
  const running = underWay.get(list) ?? fetchList(list).finally(() => underWay.delete(list))
  underWay.set(list, running)
  return running
}

async function fetchList(list: List): Promise<Outcome> {
  try {
    const reply = await http.get<never[]>(list.path, list.params)
    if (!reply.success) return 'refused'
    list.use(reply.result)
    setItem(list.key, JSON.stringify(reply.result))
    return 'done'
  } catch {
    return 'failed'
  }
}

/** Shows a list from its kept copy. False when there is none that can be read. */
function useKept(list: List): boolean {
  const text = getItem(list.key)
  if (!text.trim()) return false
  try {
    list.use(JSON.parse(text) as never[])
    return true
  } catch {
    removeItem(list.key)
    return false
  }
}

/** True once the list is here. One that did not come when the app was started is asked for now, not by the next check. */
export async function hasList(name: keyof typeof BY_NAME): Promise<boolean> {
  const list = BY_NAME[name]
  return Object.keys(list.shown()).length > 0 || useKept(list) || (await download(list)) === 'done'
}

/** As `hasList`, for a tap that opens its choices: the user sees that he waits, and is told when they don't come. */
export async function offersList(name: keyof typeof BY_NAME): Promise<boolean> {
  showWaitModal()
  const isHere = await hasList(name)
  hideWaitModal()
  if (!isHere) showAlert('选项加载失败，请检查网络后重试。')
  return isHere
}

const DUE = 'Quor_due_lists_json_string'

/**
 * Shows the kept lists at once, asks which of them changed since the last refresh, and fetches those
 * and the missing ones. An old list serves until the new one has arrived; one that doesn't come is asked
 * for again by the next check, and the others are not.
 */
export async function checkloadFlag(): Promise<void> {
  const began = { date: String(Date.now()), time: getNowDateLong() }
  const missing = LISTS.filter((list) => !useKept(list))
  const changed = await changedLists()
  const late = readJson<string[]>(DUE, Array.isArray) ?? []
  const due = LISTS.filter((list) => missing.includes(list) || changed.includes(list) || late.includes(list.change))
  const note = (lists: List[]) => setItem(DUE, JSON.stringify(lists.map(({ change }) => change)))
  note(due)
  // The moment the check began: a change made while the lists travel is not missed.
  if (changed.length) noteRefresh(began)
  const outcomes = await Promise.all(due.map(download))
  note(due.filter((_, at) => outcomes[at] !== 'done'))
}

const TEN_MINUTES = 600_000

/** Keeps the value lists fresh for the life of the page. */
export function checkLoadFlag(): void {
  void checkloadFlag()
  setTimeout(checkLoadFlag, TEN_MINUTES)
}

/** Without an answer nothing counts as changed; before the first refresh everything does. */
async function changedLists(): Promise<List[]> {
  try {
    const reply = await http.get<{ type: string; lastUpd: string }[]>('/mobile/system/getLoadDataFlag')
    if (!reply.success) return []
    const last = root.lastloadTime
    const isNewer = (change: string) => (reply.result ?? []).some(({ type, lastUpd }) => type === change && lastUpd > last)
    return LISTS.filter(({ change }) => !last || isNewer(change))
  } catch {
    return []
  }
}

interface Refresh {
  date: string
  time: string
}

function noteRefresh({ date, time }: Refresh): void {
  setItem('Quor_Last_downloadData_date', date)
  setItem('Quor_Last_downloadData_time', time)
  root.lastloadTime = time
}

const CENTRES = {
  NormalSalesCenter: 'Quor_DirectOrderCw_json_string',
  FreshSalesCenter: 'Quor_DirectOrderXx_json_string',
} as const

/**
 * Refreshes the direct-order types of both sales centres. The offline orders read them: the kept ones
 * stay until the new ones are here, as this also runs when the app starts without a network. Whoever works `offline` by
 * choice is not told of that.
 */
export async function updateDirectOrder(offline = false): Promise<void> {
  await Promise.all(
    Object.entries(CENTRES).map(async ([marketCenter, key]) => {
      try {
        const reply = await http.get<DirectOrderType[]>('/mobile/directOrder/queryOrderType', { marketCenter })
        if (reply.success) setItem(key, JSON.stringify(reply.result))
      } catch (failure) {
        if (!offline || (failure as HttpFailure).status !== 0) showAlert('系统错误!')
      }
    }),
  )
}
