import { showAlert } from '@/app/alert'
import { getDateForNDay } from '@/app/helpers'
import { runAction } from '@/services/action'
import { ORDERS, type Keys, type OrderKind } from './kinds'
import { keyOf, removeOrders, uploading } from './orders'
import { linesOf } from './queries'
import { transact, transactAnew } from './store'

const running = new Map<OrderKind, Promise<void>>()

/**
 * Sends the orders that wait on the phone. Today's go first, in one request; those left over from
 * earlier days follow in a second, so that a refusal of an outdated one does not hold up today's.
 * Only what the server has accepted is removed here; `refresh` then fetches the server's copies.
 * A further call while an upload is under way joins it.
 */
export function uploadOrders(kind: OrderKind, refresh: () => unknown): Promise<void> {
  let upload = running.get(kind)
  if (!upload) {
    upload = send(kind, refresh).finally(() => running.delete(kind))
    running.set(kind, upload)
  }
  return upload
}

async function send(kind: OrderKind, refresh: () => unknown): Promise<void> {
  let sent = false
  let due: Keys[][] = []
  try {
    due = await findDue(kind)
    for (const order of due.flat()) uploading.add(keyOf(order))
    if (due.flat().length === 0) return showAlert('无上传数据!')
    for (const orders of due) {
      const outcome = await post(kind, await read(kind, orders))
      if (outcome === 'no answer') break
      if (outcome !== 'accepted') continue
      if (!sent) showAlert('上传成功!')
      sent = true
    }
  } catch (error) {
    showAlert((error as Error).message)
  } finally {
    for (const order of due.flat()) uploading.delete(keyOf(order))
  }
  if (sent) refresh()
}

/** The keys of today's orders and of the older ones. */
function findDue(kind: OrderKind): Promise<Keys[][]> {
  const { head } = ORDERS[kind]
  const today = `upd_status = 'N' AND instr(created, ?)`
  const unsent = `iif(id = '', tempId, id) IN (SELECT id FROM pxa_unsent)`
  return transactAnew(
    [today, `${unsent} AND NOT (${today})`].map((where) => ({
      sql: `SELECT id, tempId FROM ${head} WHERE ${where} ORDER BY created DESC`,
      bind: [getDateForNDay(0)],
    })),
  )
}

/** The orders with all their lines, as they are now that nobody can change them, and noted as sent. */
async function read(kind: OrderKind, orders: Keys[]): Promise<Keys[]> {
  const { head, lines } = ORDERS[kind]
  const answers = await transact(
    orders.flatMap((order) => [
      { sql: `UPDATE pxa_unsent SET onServer = 'same' WHERE id = ? AND onServer = ''`, bind: [keyOf(order)] },
      { sql: `SELECT * FROM ${head} WHERE id = ? AND tempId = ?`, bind: [order.id!, order.tempId!] },
      linesOf(kind, order, false),
    ]),
  )
  return orders.flatMap((_, at) => {
    const [found, its] = answers.slice(3 * at + 1) as [Keys[], object[]]
    return found.map((order) => (its.length > 0 ? { ...order, [lines]: its } : order))
  })
}

async function post(kind: OrderKind, orders: Keys[]): Promise<'accepted' | 'refused' | 'no answer' | undefined> {
  if (orders.length === 0) return undefined
  let answered = true
  // A day of orders on a weak line takes longer than a form.
  const reply = await runAction({
    path: ORDERS[kind].upload,
    body: orders,
    limit: 180_000,
    refused: '上传失败：',
    failed: () => ((answered = false), '系统错误!'),
  })
  if (!reply) return answered ? 'refused' : 'no answer'
  // An order that can't be removed is sent again; the server knows it by its `tempId`.
  await removeOrders(kind, orders).catch((error: Error) => console.info(error.message))
  return 'accepted'
}
