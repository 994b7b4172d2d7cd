import type { Statement } from '@/platform/database'
import { IS_UNSENT, ORDERS, type Keys, type LineKeys, type OrderKind } from './kinds'
import { insertRecord, transact, transactAnew } from './store'
import { DOWNLOADED_AS, type Table } from './tables'

const without = (table: Table, column: string, value: string | undefined): Statement[] =>
  value ? [{ sql: `DELETE FROM ${table} WHERE ${column} = ?`, bind: [value] }] : []

/** The key under which an order is known on this phone. */
export const keyOf = ({ id, tempId }: Keys): string => id || tempId || ''

/** Orders under way to the server. What they hold now will be removed when they have arrived. */
export const uploading = new Set<unknown>()

/** Notes that the server doesn't have the orders in this form; `found` is a SELECT of their ids. */
const changed = (found: string, bind: string[]): Statement[] => [
  { sql: `UPDATE pxa_unsent SET onServer = 'older' WHERE onServer <> '' AND id IN (${found})`, bind },
  {
    sql: `INSERT INTO pxa_unsent SELECT id, iif(id IN (SELECT tempId FROM pxa_replaced), 'older', '') FROM (${found})
      WHERE id NOT IN (SELECT id FROM pxa_unsent)`,
    bind,
  },
]

function headSaved(kind: OrderKind, order: Keys): Statement[] {
  const { head } = ORDERS[kind]
  return [
    ...without(head, 'id', order.id),
    ...without(head, 'tempId', order.tempId),
    insertRecord(head, order),
    ...changed('SELECT ? AS id', [keyOf(order)]),
  ]
}

/** Lines that were shown before the server's came take their place again: both would be the same ones twice. */
function copiesGone(kind: OrderKind, lines: Keys[]): Statement {
  const { line, lineHead, deleted } = ORDERS[kind]
  return {
    sql: `DELETE FROM ${line} WHERE id <> '' AND dataOperationType <> '${deleted}' AND ${lineHead} IN
      (SELECT value->>'${lineHead}' FROM json_each(?) JOIN pxa_replaced ON tempId = value->>'tempId')`,
    bind: [JSON.stringify(lines)],
  }
}

/** Lines of direct orders without a key get one, in the caller's record: the next save must find them again. */
const linesSaved = {
  direct: (lines: Keys[]): Statement[] =>
    lines.flatMap((line, position) => {
      if (!line.id && !line.tempId) line.tempId = `${Date.now()}${position}`
      const table = ORDERS.direct.line
      return [...(line.id ? without(table, 'id', line.id) : without(table, 'tempId', line.tempId)), insertRecord(table, line)]
    }),
  sales: (lines: Keys[]): Statement[] =>
    lines.flatMap((line) => {
      const table = ORDERS.sales.line
      return [...without(table, 'id', line.id), ...without(table, 'tempId', line.tempId), insertRecord(table, line)]
    }),
}

/** The server has lines of the order that are not here yet: entered anew they would stand there twice. */
async function lacksLines(kind: OrderKind, id: string): Promise<boolean> {
  const { line, lineHead } = ORDERS[kind]
  const [found] = await transactAnew([
    { sql: `SELECT id FROM pxa_lines_due WHERE id = ? AND id NOT IN (SELECT ${lineHead} FROM ${line})`, bind: [id] },
  ])
  return found!.length > 0
}

/** Gives the caller's records the server's id when the order has come back under it since they were read. */
async function follow(kind: OrderKind, order: Keys | undefined, lines: LineKeys[]): Promise<void> {
  const { head, lineHead, lineTempHead } = ORDERS[kind]
  const tempId = order?.tempId ?? lines[0]?.[lineTempHead] ?? ''
  const sql = `SELECT id FROM ${head} WHERE tempId = ? AND tempId <> '' AND id <> tempId`
  const [[found]] = (await transactAnew([{ sql, bind: [tempId] }])) as [{ id: string }[]]
  if (!found) return
  if (order) order.id = found.id
  for (const line of lines) line[lineHead] = found.id
}

/** Saves an order with its lines, both or neither. */
export async function saveOrder(kind: OrderKind, order: Keys | undefined, lines: LineKeys[]): Promise<'success'> {
  await follow(kind, order, lines)
  const orders = [order?.id, ...lines.map((line) => line[ORDERS[kind].lineHead])]
  if (order?.id && (await lacksLines(kind, order.id))) throw new Error('订单明细尚未下载完整，请更新离线数据后再修改！')
  // Last: an upload may have begun meanwhile.
  if (orders.some((id) => uploading.has(id))) throw new Error('订单正在上传，请稍后再保存！')
  await transactAnew([...(order ? headSaved(kind, order) : []), copiesGone(kind, lines), ...linesSaved[kind](lines)])
  return 'success'
}

export const saveDirectOrderData = (order: Keys) => saveOrder('direct', order, [])
export const saveSaleOrderData = (order: Keys) => saveOrder('sales', order, [])
export const saveDirectOrderItemData = (lines: LineKeys[]) => saveOrder('direct', undefined, lines)
export const saveSaleOrderItemData = (lines: LineKeys[]) => saveOrder('sales', undefined, lines)

/** Removes a line of a sales order. One that the server may know stays, marked for the upload. */
export async function deleteSaleOrderItemData({ id, tempId, orderId }: LineKeys): Promise<boolean> {
  const { head, line, deleted } = ORDERS.sales
  const order = `iif(orderId = '', tempOrderId, orderId)`
  const where = id ? 'WHERE id = ?' : `WHERE tempId = ? AND tempId <> ''`
  const bind = [keyOf({ id, tempId })]
  try {
    const sent = `${order} IN (SELECT tempId FROM pxa_replaced) AND ${order} NOT IN (SELECT id FROM ${head})`
    const [away] = await transactAnew([{ sql: `SELECT id FROM ${line} ${where} AND ${sent}`, bind }])
    // The order has gone to the server and is not back yet: there is nothing here to mark.
    if (away!.length > 0 || uploading.has(orderId)) return false
    await transact([
      ...changed(`SELECT ${order} AS id FROM ${line} ${where}`, bind),
      {
        // An order whose id is no longer that of this phone has been sent, with its lines.
        sql: `DELETE FROM ${line} ${where} AND id = '' AND tempOrderId IN ('', orderId)
          AND ${order} IN (SELECT id FROM pxa_unsent WHERE onServer = '')`,
        bind,
      },
      { sql: `UPDATE ${line} SET dataOperationType = '${deleted}' ${where}`, bind },
    ])
    return true
  } catch {
    return false
  }
}

/** Removes orders. With `keepsLines` theirs stay for the server's copies of the orders, until those have their own. */
export async function removeOrders(kind: OrderKind, orders: Keys[], keepsLines = false): Promise<void> {
  const { head, line, lineHead, lineTempHead } = ORDERS[kind]
  await transact(
    orders.flatMap((order) => [
      ...(keepsLines ? [{ sql: 'INSERT INTO pxa_replaced VALUES (?)', bind: [keyOf(order)] }] : []),
      ...without(head, order.id ? 'id' : 'tempId', keyOf(order)),
      ...(keepsLines ? [] : without(line, order.id ? lineHead : lineTempHead, keyOf(order))),
      // Changes that are given up uncover the server's order, and one that it had before may be no news to it, while a
      // download since has passed over it: the next one must reach back.
      ...DOWNLOADED_AS[head].map((type) => ({
        sql: `UPDATE pxa_downLoad_date SET download = '' WHERE type = ?
          AND ? IN (SELECT id FROM pxa_unsent WHERE ${keepsLines ? `onServer <> 'once'` : `onServer <> '' OR id <> ?`})`,
        bind: [type, keyOf(order), ...(keepsLines ? [] : [order.tempId ?? ''])],
      })),
      { sql: 'DELETE FROM pxa_unsent WHERE id = ?', bind: [keyOf(order)] },
    ]),
  )
}

const removed = (kind: OrderKind) => (orders: Keys[]) => removeOrders(kind, orders).catch((error: Error) => console.info(error.message))

export const deleteDirectOrderData = removed('direct')
export const deleteSaleOrderData = removed('sales')

/** Whether the order was saved on this phone and has not reached the server in that form. */
export const isUnsent = async (order: Keys): Promise<boolean> =>
  (await transactAnew([{ sql: 'SELECT id FROM pxa_unsent WHERE id = ?', bind: [keyOf(order)] }]))[0]!.length > 0

/** Gives up what was saved on this phone and not sent. An order that the server has comes back from there. */
export async function discardOrder(kind: OrderKind, order: Keys): Promise<void> {
  if (uploading.has(keyOf(order))) throw new Error('订单正在上传，请稍后再操作！')
  // An upload may have taken it since the user saw it; then its lines belong to the server's copy.
  if (await isUnsent(order)) await removeOrders(kind, [order])
}

/** How many orders were saved on this phone and have not reached the server. */
export async function countUnsentOrders(): Promise<number> {
  const heads = Object.values(ORDERS).map(({ head }) => `SELECT id, tempId FROM ${head}`)
  const [rows] = await transactAnew([
    { sql: `SELECT count(*) AS count FROM (${heads.join(' UNION ALL ')}) WHERE ${IS_UNSENT}` },
  ])
  return Number(rows![0]!.count)
}
