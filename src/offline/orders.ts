import type { Statement } from '@/platform/database'
import { ORDERS, type Keys, type OrderKind } from './kinds'
import { insertRecord, transact, transactAnew } from './store'
import type { Table } from './tables'

const without = (table: Table, column: string, value: string | undefined): Statement[] =>
  value ? [{ sql: `DELETE FROM ${table} WHERE ${column} = ?`, bind: [value] }] : []

/** Orders under way to the server, which will be removed when they have arrived. */
export const uploading = new Set<string | undefined>()

function headSaved(kind: OrderKind, order: Keys): Statement[] {
  if (uploading.has(order.id)) throw new Error('订单正在上传，请稍后再保存！')
  const { head } = ORDERS[kind]
  const id = order.id || order.tempId || ''
  return [
    ...without(head, 'id', order.id),
    ...without(head, 'tempId', order.tempId),
    insertRecord(head, order),
    { sql: 'INSERT INTO pxa_unsent SELECT ? WHERE ? NOT IN (SELECT id FROM pxa_unsent)', bind: [id, id] },
  ]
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

const saved = async (statements: () => Statement[]): Promise<'success'> => {
  await transact(statements())
  return 'success'
}

/** Saves an order with its lines, both or neither. */
export const saveOrder = (kind: OrderKind, order: Keys, lines: Keys[]) =>
  saved(() => [...headSaved(kind, order), ...linesSaved[kind](lines)])

export const saveDirectOrderData = (order: Keys) => saved(() => headSaved('direct', order))
export const saveSaleOrderData = (order: Keys) => saved(() => headSaved('sales', order))
export const saveDirectOrderItemData = (lines: Keys[]) => saved(() => linesSaved.direct(lines))
export const saveSaleOrderItemData = (lines: Keys[]) => saved(() => linesSaved.sales(lines))

/** Removes a line of a sales order. One that the server knows stays, marked for the upload. */
export async function deleteSaleOrderItemData({ id, tempId }: Keys): Promise<boolean> {
  const { line, deleted } = ORDERS.sales
  const ofServer: Statement[] = [
    { sql: `UPDATE ${line} SET dataOperationType = ? WHERE id = ?`, bind: [deleted, id!] },
    {
      sql: `INSERT INTO pxa_unsent SELECT orderId FROM ${line} WHERE id = ? AND orderId NOT IN (SELECT id FROM pxa_unsent)`,
      bind: [id!],
    },
  ]
  try {
    await transact(id ? ofServer : without(line, 'tempId', tempId))
    return true
  } catch {
    return false
  }
}

/** Removes orders that the server has taken over. */
export async function removeOrders(kind: OrderKind, orders: Keys[]): Promise<void> {
  const { head, line, lineHead, lineTempHead } = ORDERS[kind]
  await transact(
    orders.flatMap(({ id, tempId }) => [
      ...(id ? without(head, 'id', id) : without(head, 'tempId', tempId)),
      ...(id ? without(line, lineHead, id) : without(line, lineTempHead, tempId)),
      { sql: 'DELETE FROM pxa_unsent WHERE id = ?', bind: [id || tempId || ''] },
    ]),
  )
}

const removed = (kind: OrderKind) => (orders: Keys[]) => removeOrders(kind, orders).catch((error: Error) => console.info(error.message))

export const deleteDirectOrderData = removed('direct')
export const deleteSaleOrderData = removed('sales')

/** How many orders were saved on this phone and have not reached the server. */
export async function countUnsentOrders(): Promise<number> {
  const heads = Object.values(ORDERS).map(({ head }) => `SELECT id, tempId FROM ${head}`)
  const [rows] = await transactAnew([
    { sql: `SELECT count(*) AS count FROM (${heads.join(' UNION ALL ')}) WHERE iif(id = '', tempId, id) IN (SELECT id FROM pxa_unsent)` },
  ])
  return Number(rows![0]!.count)
}
