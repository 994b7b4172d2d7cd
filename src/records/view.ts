import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { xday } from '@/filters'
import type { Row, Rows, Rule, Title } from '@/forms/row'
import { runQuery } from '@/services/query'

type Field<R> = Extract<keyof R, string>

/** How a value is shown where it isn't the field's own text. */
interface Shown<R> {
  /** The value list of the code. */
  lov?: string
  /** Makes the text: `cny` for money, `withDay` for a date, or what several fields say together. */
  as?: (value: unknown, record: R) => unknown
  when?: Rule<R>
  /** Bears the mark of required fields. */
  starred?: true
}

type Viewed<R> = readonly [label: string, field: Field<R>, shown?: Shown<R>]

/**
 * The rows of a record that is only looked at, for `RecordView`. Titles and rows of other kinds stand between them.
 *
 *     const ROWS = viewRows<Order>([
 *       { title: '基本信息', fold: 'open' },
 *       ['订单编号', 'orderNo', { when: ({ id }) => Boolean(id) }],
 *       ['订单状态', 'orderStatus', { lov: 'ORDER_STATUS' }],
 *       ['订单金额', 'total', { as: cny }],
 *     ])
 */
export const viewRows = <R extends object>(rows: readonly (Viewed<R> | Row<R> | Title<R>)[]): Rows<R> =>
  rows.map((row) => (isViewed(row) ? toRow(row) : row))

const isViewed = <R extends object>(row: Viewed<R> | Row<R> | Title<R>): row is Viewed<R> => Array.isArray(row)

const toRow = <R extends object>([label, name, { lov, as, when, starred } = {}]: Viewed<R>): Row<R> => ({
  kind: 'show', label, name,
  ...(lov && { lovType: lov }),
  ...(as && { as: (record: R) => as(record[name], record) }),
  ...(when !== undefined && { visible: when }),
  ...(starred && { required: true }),
})

/** A day, and how far it is from today. */
export const withDay = (value: unknown): string => (isEmpty(value) ? '' : `${String(value)}(${xday(value)})`)

/** A record by itself, for the `load` of a `RecordView`. Whether refused, missing or without an answer, the user reads `failed`. */
export async function fetchRecord<T>(path: string, params: object, failed: string): Promise<T | undefined> {
  const reply = await runQuery<T>({ path, params, refused: () => failed, failed })
  if (reply && !reply.result) showAlert(failed)
  return reply?.result ?? undefined
}
