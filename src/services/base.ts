import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { weekOfMonth } from '@/app/helpers'
import { root } from '@/app/state'
import { apiUrl, http, type Envelope } from './http'
import { checkloadFlag } from './lov'
import { hideWaitModal } from './waitMask'

export { getSystemDate } from '@/app/helpers'

/** What the dealer's address may still order for; the field names are the server's. */
export interface CreditBalance {
  checkFlag?: 'Y' | 'N'
  creditMode?: number
  accoutBalance?: number | string
  calcBalance?: number | string
}

declare module '@/app/state' {
  interface Shared {
    indexImageList: { url: string }[]
    acctCreditBalance: CreditBalance
  }
}

Object.assign(root, { indexImageList: [], acctCreditBalance: {} })

const ID_PATH = '/mobile/image/getId'
const gId: string[] = []
const pId: string[] = []

/** Ids of earlier batches come out first. */
export async function downloadMoreId(): Promise<void> {
  await refill(gId, ID_PATH)
}

export async function downloadMoreProdCode(): Promise<void> {
  await refill(pId, '/mobile/image/getProdCode')
}

const filling = new Set<string>()

async function refill(pool: string[], path: string): Promise<void> {
  if (filling.has(path)) return
  filling.add(path)
  try {
    const reply = await http.post<string[]>(path, {})
    if (reply.success && reply.result) pool.push(...reply.result)
  } catch {
    // The next call for an id asks again.
  } finally {
    filling.delete(path)
  }
}

/** Thrown where no id can be had, so that the record which needs it is not saved without one. */
export class NoIdError extends Error {}

/**
 * The next id for a record made on the phone. It never waits while the pool lasts; an empty pool is
 * filled on the spot, with the screen held.
 */
export function getId(): string {
  if (gId.length === 0) fetchIdsNow()
  const id = gId.shift()
  // This way an expired session is renewed too, which the request on the spot can't do.
  if (gId.length < 5) void downloadMoreId()
  if (id === undefined) {
    showAlert('暂时取不到新记录的编号，请检查网络后重试！')
    throw new NoIdError('no id')
  }
  return id
}

function fetchIdsNow(): void {
  try {
    const request = new XMLHttpRequest()
    request.open('POST', apiUrl(ID_PATH), false)
    request.withCredentials = true
    request.send()
    const reply = JSON.parse(request.responseText) as Envelope<string[]>
    if (reply.success && reply.result) gId.push(...reply.result)
  } catch {
    console.info('get error')
  }
}

export function getProdCode(): string | undefined {
  void downloadMoreProdCode()
  return pId.shift()
}

/** The home screen's banner is never empty: one picture of the app's own stands in. */
export async function queryIndexImage(): Promise<void> {
  const appId = root.user.emp_type === 'OUTER_EMP' ? 'DMS App' : ROOT.APP_ID
  try {
    const reply = await http.get<{ url: string }[]>('/mobile/image/queryIndexCarouselImage', { appId })
    if (!reply.success) throw new Error(reply.message)
    root.indexImageList = reply.result.map(({ url }) => ({ url }))
  } catch {
    root.indexImageList = [{ url: 'img/main/2C.jpg' }]
  }
  hideWaitModal()
}

const CLOCK_LIMIT = 300_000

/** Measures how far the phone's clock is from the server's. False without an answer: the last measurement then holds. */
export async function measureClock(): Promise<boolean> {
  try {
    const reply = await http.get<string | number>('/mobile/user/getServiceTime')
    const server = readInstant(reply.result)
    if (!reply.success || Number.isNaN(server)) return false
    ROOT.DATEMIDDLE = server - Date.now()
    return true
  } catch {
    return false
  }
}

/** Measures the clock, and tells the user of a phone that is far off. */
export async function getServiceTime(): Promise<void> {
  if ((await measureClock()) && Math.abs(ROOT.DATEMIDDLE) > CLOCK_LIMIT) {
    showAlert('手机本地时间与实际时间差异较大，请注意修改')
  }
}

const readInstant = (value: string | number): number =>
  typeof value === 'number' ? value : Date.parse(value.replace(' ', 'T'))

let balanceQueries = 0

export async function getCreditBalance(addressId?: string, callback?: () => void): Promise<void> {
  const query = ++balanceQueries
  root.acctCreditBalance = {}
  const reply = await http
    .post<never, Envelope & CreditBalance>('/dms/pick/queryUserBalance', { addressId: addressId || root.user.addrId })
    .catch((failure: Error) => void console.info('查找信控余额出错：', failure.message))
  // Another address may have been chosen meanwhile.
  if (query !== balanceQueries) return
  if (!reply?.success) {
    if (reply) console.info(`查找信控余额失败：${reply.message}`)
    root.acctCreditBalance = { accoutBalance: '', calcBalance: '', checkFlag: 'N' }
    return
  }
  root.acctCreditBalance = reply
  callback?.()
}

const TEN_MINUTES = 600_000

/** Keeps the value lists fresh for the life of the page. */
export function checkLoadFlag(): void {
  void checkloadFlag()
  setTimeout(checkLoadFlag, TEN_MINUTES)
}

/** The week of the month that a day lies in. */
export const getMonthWeek = (year: number, month: number, day: number): number => weekOfMonth(new Date(year, month - 1, day))

/** The seven day numbers around the n-th Monday of a month, from the day before it. */
export function getWeekDays(year: number, month: number, n: number): number[] {
  const first = new Date(year, month - 1, 1).getDay() || 7
  const monday = (first === 1 ? 1 : 9 - first) + 7 * (n - 1)
  return Array.from({ length: 7 }, (_, i) => monday - 1 + i)
}

export const getCurrentTime = (date: Date): string =>
  `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日 ` +
  `${date.getHours()}:${date.getMinutes()}:${date.getSeconds()}`
