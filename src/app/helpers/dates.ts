import { ROOT } from '@/app/config'
import { isEmpty } from './empty'

// Two clocks: the phone's, and the phone's corrected by its distance from the server's. Which one a
// helper reads matters near midnight; today's business date is always the corrected one.

const DAY = 86_400_000

const DATE = 'yyyy-MM-dd'
const DATE_TIME = 'yyyy-MM-dd hh:mm:ss'

/** Now, on the server's clock. */
export const getSystemDate = (): Date => new Date(Date.now() + ROOT.DATEMIDDLE)

// Formatting

/** Puts a zero before a single character; everything else comes back as it was given. */
export const NumbertoLen2String = <T extends number | string>(value: T): T | string =>
  String(value).length === 1 ? `0${value}` : value

type Token = [letters: RegExp, field: (date: Date, length: number) => number | string]

const FIELDS: Token[] = [
  [/y+/, (date, length) => String(date.getFullYear()).slice(-length)],
  [/M+/, (date) => date.getMonth() + 1],
  [/d+/, (date) => date.getDate()],
  [/m+/, (date) => date.getMinutes()],
  [/s+/, (date) => date.getSeconds()],
  [/q+/, (date) => Math.floor(date.getMonth() / 3) + 1],
  [/S/, (date) => date.getMilliseconds()],
]

const HOUR_24: Token[] = [[/h+/, (date) => date.getHours()]]

const HOURS_AND_WEEKDAY: Token[] = [
  [/h+/, (date) => date.getHours() % 12 || 12],
  [/H+/, (date) => date.getHours()],
  [/E+/, (date, length) => ['', '周', '星期'][Math.min(length, 3) - 1] + weekday(date)],
]

const weekday = (date: Date) => '日一二三四五六'.charAt(date.getDay())

/** Replaces the first occurrence of each token; two letters and more pad to two digits. */
const fill = (tokens: Token[], date: Date, pattern: string): string =>
  tokens.reduce(
    (text, [letters, field]) =>
      text.replace(letters, ({ length }) => {
        const value = field(date, length)
        return String(length > 1 ? NumbertoLen2String(value) : value)
      }),
    pattern,
  )

/** Formats with yyyy, MM, dd, hh (hour 00 to 23), mm, ss, q (quarter) and S (milliseconds). */
export const format = (date: Date, pattern: string): string => fill(FIELDS, date, fill(HOUR_24, date, pattern))

/** As `format`, but hh is the 12-hour hour, HH the hour 00 to 23 and E the weekday. */
export const Format = (date: Date, pattern: string): string =>
  fill(FIELDS, date, fill(HOURS_AND_WEEKDAY, date, pattern))

// Reading and comparing

type DateText = string | null | undefined

const DATE_TEXT = /^(\d{4})[-/](\d\d?)[-/](\d\d?)(?:[ T]([01]?\d|2[0-3]):([0-5]?\d)(?::([0-5]?\d))?)?$/

/** Reads a date, with or without a time, in local time. The engines differ in what they accept and as what. */
export function readDate(text: unknown): Date | undefined {
  const fields = DATE_TEXT.exec(String(text))
  if (!fields) return undefined
  const [year, month, day, hour, minute, second] = fields.slice(1).map((field) => Number(field ?? 0)) as [
    number, number, number, number, number, number,
  ]
  const date = new Date(year, month - 1, day, hour, minute, second)
  return date.getMonth() === month - 1 && date.getDate() === day ? date : undefined
}

/** Reads the start value of a date picker: the minute of the text, or now when it holds no whole date. */
export const formatDate = (text: DateText): Date =>
  (text && text.length > 9 && readDate(text.slice(0, 16))) || new Date()

/** A time to the second: some servers write a fraction behind it. */
export const timeText = (time: string | undefined): string => (time ?? '').slice(0, 19)

/** Calendar days from one date to the other, whatever their times. */
export const calendarDays = (from: Date, to: Date): number =>
  (Date.UTC(to.getFullYear(), to.getMonth(), to.getDate()) -
    Date.UTC(from.getFullYear(), from.getMonth(), from.getDate())) / DAY

const NEAR_DAYS: Record<number, string> = { 0: '今天', 1: '昨天', 2: '前天', [-1]: '明天', [-2]: '后天' }

/** The distance of the date's day from the phone's today, in words. */
export function formatLocalDateString(date: Date): string {
  const ago = calendarDays(date, new Date())
  return NEAR_DAYS[ago] ?? (ago > 0 ? `${ago}天前` : `${-ago}天后`)
}

/** Whether a is after b; no answer when one of them is empty. */
export function compDateEqual(a: DateText, b: DateText): boolean | undefined {
  if (isEmpty(a) || isEmpty(b)) return undefined
  return (readDate(a)?.getTime() ?? NaN) > (readDate(b)?.getTime() ?? NaN)
}

// Texts of the corrected clock

export const getNowDateShort = (): string => format(getSystemDate(), DATE)
export const getNowDateShortc = (): string => format(getSystemDate(), 'yyyy年MM月dd日')
export const getNowDateLong = (): string => format(getSystemDate(), DATE_TIME)
export const getNowDateLongNoSS = (): string => format(getSystemDate(), 'yyyy-MM-dd hh:mm')
export const getNowDate = (): string => getSystemDate().toLocaleString()

const addDays = (date: Date, days: number): Date => {
  date.setDate(date.getDate() + days)
  return date
}

/** Today and n calendar days. */
export const getNowDateShortn = (n: number): string => format(addDays(getSystemDate(), n), DATE)

/** Now and n times 24 hours. */
export const getNowDateShortNm = (n: number): string =>
  format(new Date(getSystemDate().getTime() + n * DAY), DATE)

/** Week of the month: the first ends on the first Saturday. */
export const weekOfMonth = (date: Date): number => Math.ceil((date.getDate() + 6 - date.getDay()) / 7)

export function getMonthWeek(): string {
  const today = getSystemDate()
  return `${format(today, 'yyyy年MM月')}${NumbertoLen2String(weekOfMonth(today))}周`
}

// Texts of the phone clock

export const getNowDateShortNd = (): string => format(new Date(), 'yyyy年MM月')
export const getNowDateLong1 = (): string => format(new Date(), DATE_TIME)
export const getDateForNDay = (n: number): string => format(addDays(new Date(), n), DATE)
export const getDateForNDaySS = (n: number): string => `${getDateForNDay(n)} 08:00`
export const systemDate = (): string => format(new Date(), 'yyyy-M-d  h:m:s')

/** The weekday of a date text, or of the phone's today. */
export function getWeek(dateText?: DateText): string {
  const date = isEmpty(dateText) ? new Date() : readDate(dateText)
  return date ? `星期${weekday(date)}` : ''
}

/** The days on which the rows are planned, each once, in the order in which they first occur. */
export const dealTotalDate = (rows: { planStartDt?: string }[]): { dd: string | undefined }[] =>
  [...new Set(rows.map(({ planStartDt }) => planStartDt?.slice(0, 10)))].map((dd) => ({ dd }))
