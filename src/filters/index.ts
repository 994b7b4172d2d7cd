import {
  calendarDays, format, formatLocalDateString, getSystemDate, getWeek, isEmpty, readDate, readNumber, replaceAll,
} from '@/app/helpers'
import { root } from '@/app/state'
import { getlov } from '@/services/lov'

export { autoSubnum } from './badge'

// Display filters: what a page shows of a record's value. Screens that the server describes can use each of them by name.
// `to_trusted` is in markup.ts.

// Amounts and rates

/** Rounds to cents; adding 0 keeps a minus away from a rounded zero. */
const cents = (amount: number) => Number(amount.toFixed(2)) + 0

function yuan(amount: unknown, show: (amount: number) => string): string {
  if (isEmpty(amount)) return '￥0'
  const number = readNumber(amount)
  if (!Number.isFinite(number)) return '无效的金额'
  return `￥${show(number).replace(/\B(?=(\d{3})+(?!\d))/g, ',')}`
}

export const cny = (amount: unknown): string => yuan(amount, (number) => cents(number).toFixed(2))

export const xcny = (amount: unknown): string => yuan(amount, (number) => String(cents(number)))

/** Some users may not see prices. */
export const showsPrices = (): boolean => root.user?.hidePriceFlag !== 'Y'

/** As `xcny`, hidden from those. */
export const price = (amount: unknown): string => (showsPrices() ? xcny(amount) : '***')

/** The amount in units of ten thousand. */
export const wcny = (amount: unknown): string => yuan(amount, (number) => cents(number / 10000).toFixed(2))

/** A share of the list price as a Chinese discount: 0.85 is 8.5折. */
export function discnt(rate: unknown): string {
  const number = readNumber(rate)
  if (isEmpty(rate) || Number.isNaN(number)) return '赠送'
  const tenths = Math.round(number * 100) / 10
  if (tenths === 10) return '原价'
  return tenths < 10 ? `${tenths}折` : `${(tenths / 10).toFixed(1)}倍`
}

export function MathABS<T>(value: T): T | number {
  const number = readNumber(value)
  return Number.isNaN(number) ? value : Math.abs(number)
}

export const zeroAbove = <T>(value: T): T | number => (readNumber(value) <= 0 && !isEmpty(value) ? 0 : value)

// Dates and times

/** Reads and formats the date; what isn't a date is shown as it is. */
function shown(text: unknown, pattern: string): string {
  if (isEmpty(text)) return ''
  const date = readDate(text)
  return date ? format(date, pattern) : String(text)
}

/** Cuts a piece out of a full date-time text; `otherwise` answers for shorter texts. */
function cut(text: unknown, from: number, to: number, otherwise: (text: unknown) => string = () => ''): string {
  const full = isEmpty(text) ? '' : String(text)
  return full.length > 15 ? full.slice(from, to) : otherwise(text)
}

export const fourmdate = (text: unknown): string => shown(text, 'MM-dd hh:mm')
export const xdate = (text: unknown): string => cut(text, 5, 16, fourmdate)
export const sdate2 = (text: unknown): string => shown(text, 'MM-dd')
export const sdate = (text: unknown): string => cut(text, 5, 10, sdate2)
export const sdate1 = (text: unknown): string => (isEmpty(text) ? '' : String(text).slice(0, 4))
export const pndate = (text: unknown): string => cut(text, 10, 26)
export const pndate2 = (text: unknown): string => cut(text, 0, 10)
export const pxatime = (text: unknown): string => cut(text, 10, 16)

/** The day relative to the phone's today. */
export function xday(text: unknown): string {
  if (isEmpty(text)) return '日期为空!'
  const date = readDate(String(text).split(' ')[0])
  return date ? formatLocalDateString(date) : ''
}

/** The day in as few signs as tell it apart from the others, by the phone's clock; a time to come as it is written. */
export function relativeDayFilter(text: string | null | undefined): string {
  const date = readDate(text)
  const now = new Date()
  if (!date || date > now) return text ?? ''
  const near = ['今天', '昨天', '前天'][calendarDays(date, now)]
  if (near) return near
  return date.getFullYear() === now.getFullYear() ? `${date.getMonth() + 1}-${date.getDate()}` : `${date.getFullYear()}年`
}

export const sunday = (text: unknown): string => (readDate(text) ? `${text} ${getWeek(String(text))}` : '无日期')

/** Days from the earlier date to the later, both counted. */
export function datePoor<T>(value: T, later: unknown, earlier: unknown): T | number {
  const from = readDate(earlier)
  const to = readDate(later)
  return isEmpty(value) || !from || !to ? value : calendarDays(from, to) + 1
}

/** Whether the date has come, by the server's clock. */
export function displayFlag(text: unknown): boolean {
  const date = readDate(text)
  return date !== undefined && calendarDays(date, getSystemDate()) >= 0
}

// Texts and lists

const shortened = (text: string, n: number) => `${text.slice(0, n)}...`

export function autoSubstr(text: string | null | undefined, n: number): string {
  if (!text || isEmpty(text)) return ''
  return text.length > n ? shortened(text, n) : text
}

/** A preview of a text with markup; only a text that is cut loses its tags. */
export function autoSubHtmlStr(text: string | null | undefined, n: number): string {
  if (!text || isEmpty(text)) return ''
  // A sign such as "&lt;" that was cut in two is left out.
  return text.length > n ? shortened(delhtml(text), n).replace(/&[a-z]{0,4}\.{3}$/, '...') : text
}

export const delhtml = (text: string | null | undefined): string =>
  !text || isEmpty(text) ? '' : text.replace(/<[^>]+>/g, '')

export const ConvertedToArray = (text: unknown, separator: string): string[] =>
  typeof text !== 'string' || isEmpty(text) || !separator ? [] : text.split(separator)

export const replaceString = <T>(value: T, pattern: string | RegExp, replacement: string): T | string =>
  typeof value === 'string' ? replaceAll(value, pattern, replacement) : value

export const replaceBlank = <T>(value: T): T | string => replaceString(value, /\s/g, '')

/** Removes the entries outside the range from the list itself. */
export function PartialStatusFilter<T extends { order_BY: number }>(list: T[], s: number, e: number): T[] {
  for (let i = list.length - 1; i >= 0; i--) {
    const order = list[i]!.order_BY
    if (order < s || order > e) list.splice(i, 1)
  }
  return list
}

// Lookups

export const lov = (code: unknown, type?: string): unknown => (type ? getlov(code, type) : code)

const ACCOUNT_ICONS: Record<string, string> = {
  DEALER1: 'jxs',
  经销商: 'jxs',
  SUP_DEALER: 'dkh',
  大客户: 'dkh',
}

const STORE_ICONS: Record<string, string> = {
  'Product Zone': 'productZone',
  产品专区: 'productZone',
  'Multi Store': 'multiStore',
  多品类综合店: 'multiStore',
  'Big Home': 'bigHome',
  大家居: 'bigHome',
  'Exclusive Shop': 'exclusiveShop',
  专卖店: 'exclusiveShop',
}

export const accountTypeImg = (type: unknown): string => `img/account/${ACCOUNT_ICONS[String(type)] ?? 'ptkh'}`

export const storeTypeImg = (type: unknown): string => `img/store/${STORE_ICONS[String(type)] ?? 'thanOneSite'}`
