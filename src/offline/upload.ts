import { showAlert, showNotice } from '@/app/alert'
import { getDateForNDay } from '@/app/helpers'
import { runAction } from '@/services/action'
import { headsMoved } from './downloads'
import { IS_UNSENT, ORDERS, type Keys, type OrderKind } from './kinds'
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
  let isNews = false
  let due: Keys[][] = []
  try {
    due = await findDue(kind)
    for (const order of due.flat()) uploading.add(keyOf(order))
    if (due.flat().length === 0) return showAlert('无上传数据!')
    const troubles: Outcome[] = []
    for (const orders of due) {
      const found = await read(kind, orders)
      const mayBeThere = new Set<Keys>()
      const outcomes = await deliver(kind, found, mayBeThere)
      await notStored(found.filter((order) => !mayBeThere.has(order))).catch((error: Error) => console.info(error.message))
      troubles.push(...outcomes.filter(({ trouble }) => trouble))
      if (outcomes.some(({ trouble }) => !trouble)) {
        if (!isNews) showAlert('上传成功!')
        isNews = true
      }
      if (outcomes.some(({ answered }) => !answered)) break
    }
    if (troubles.length > 0) tell(troubles)
  } catch (error) {
    showAlert((error as Error).message)
  } finally {
    for (const order of due.flat()) uploading.delete(keyOf(order))
  }
  if (isNews) refresh()
}

/** The user must see which orders stay here, and why: news that follow would hide a short message. */
function tell(troubles: Outcome[]): void {
  const [{ trouble, of }] = troubles as [Outcome]
  if (troubles.length === 1 && !of) return showAlert(trouble)
  showNotice(troubles.map((one) => (one.of ? `${one.of}\n${one.trouble}` : one.trouble)).join('\n\n'))
}

/**
 * The keys of today's orders and of the older ones. Only what was saved on this phone travels: of an order
 * that was merely downloaded another phone may have sent a newer form meanwhile.
 */
function findDue(kind: OrderKind): Promise<Keys[][]> {
  const { head } = ORDERS[kind]
  const today = `(upd_status = 'N' AND instr(created, ?))`
  return transactAnew(
    [today, `NOT ${today}`].map((when) => ({
      sql: `SELECT id, tempId FROM ${head} WHERE ${IS_UNSENT} AND ${when} ORDER BY created DESC`,
      bind: [getDateForNDay(0)],
    })),
  )
}

/** The orders with all their lines, as they are now that nobody can change them, and noted as sent. */
async function read(kind: OrderKind, orders: Keys[]): Promise<Keys[]> {
  const { head, lines } = ORDERS[kind]
  const answers = await transact(
    orders.flatMap((order) => [
      { sql: `UPDATE pxa_unsent SET onServer = iif(onServer = '', 'once', 'same') WHERE id = ? AND onServer <> 'older'`, bind: [keyOf(order)] },
      { sql: `SELECT * FROM ${head} WHERE id = ? AND tempId = ?`, bind: [order.id!, order.tempId!] },
      linesOf(kind, order, false),
    ]),
  )
  return orders.flatMap((_, at) => {
    const [found, its] = answers.slice(3 * at + 1) as [Keys[], object[]]
    return found.map((order) => (its.length > 0 ? { ...order, [lines]: its } : order))
  })
}

/** Takes back that they were sent: a line that is deleted now was never there. Of those that were accepted nothing is noted any more. */
const notStored = (orders: Keys[]) =>
  transact(orders.map((order) => ({ sql: `UPDATE pxa_unsent SET onServer = '' WHERE id = ? AND onServer = 'once'`, bind: [keyOf(order)] })))

interface Outcome {
  /** False when the server could not be reached. */
  answered: boolean
  /** Why the orders stay here, as the user is told. */
  trouble?: string
  /** Whose order it was, where one was refused by itself. */
  of?: string
}

/**
 * Sends the orders together. Where the server can't take that, each goes by itself: one must not hold up the others.
 * `mayBeThere` gets those that stay on the phone although the server has them, or may have them.
 */
async function deliver(kind: OrderKind, orders: Keys[], mayBeThere: Set<Keys>): Promise<Outcome[]> {
  if (orders.length === 0) return []
  const together = await post(kind, orders, mayBeThere)
  if (!together.trouble || !together.answered || orders.length === 1) return [together]
  const outcomes: Outcome[] = []
  for (const order of orders) {
    outcomes.push(await post(kind, [order], mayBeThere))
    if (!outcomes.at(-1)!.answered) break
  }
  return outcomes
}

/** What a gateway answers for a server that is down. */
const GATEWAY = [502, 503, 504]

async function post(kind: OrderKind, orders: Keys[], mayBeThere: Set<Keys>): Promise<Outcome> {
  const outcome: Outcome = { answered: true, trouble: '系统错误!' }
  const noteSent = () => orders.forEach((order) => mayBeThere.add(order))
  const reply = await runAction({
    path: ORDERS[kind].upload,
    // Other orders are another upload, which must not take the place of this one.
    about: orders.map(({ id, tempId }) => tempId ?? id).join(),
    body: orders,
    // A day of orders on a weak line takes longer than a form.
    limit: 180_000,
    refused: (reason) => void (outcome.trouble = `上传失败：${reason}`),
    // A server that breaks on one order may take the others.
    failed: ({ status }) => void (outcome.answered = status >= 400 && !GATEWAY.includes(status)),
    unsure: noteSent,
  })
  if (!reply) {
    const name = (orders[0] as Record<string, string>)[ORDERS[kind].accountName]
    return outcome.answered && orders.length === 1 && name ? { ...outcome, of: name } : outcome
  }
  headsMoved[kind]++
  // An order that can't be removed is sent again; the server knows it by its `tempId`.
  await removeOrders(kind, orders, true).catch((error: Error) => {
    console.info(error.message)
    noteSent()
  })
  return { answered: true }
}
