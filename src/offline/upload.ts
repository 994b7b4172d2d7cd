import { showAlert } from '@/app/alert'
import { getDateForNDay } from '@/app/helpers'
import { runAction } from '@/services/action'
import { ORDERS, type Keys, type OrderKind } from './kinds'
import { removeOrders, uploading } from './orders'
import { linesOf, queryDirectOrderData, querySaleOrderData } from './queries'
import { select, transact } from './store'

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
  try {
    const batches = (await collect(kind)).filter((orders) => orders.length > 0)
    if (batches.length === 0) return showAlert('无上传数据!')
    for (const orders of batches) {
      const outcome = await post(kind, orders)
      if (outcome === 'no answer') break
      if (outcome === 'refused') continue
      if (!sent) showAlert('上传成功!')
      sent = true
    }
  } catch (error) {
    showAlert((error as Error).message)
  }
  if (sent) refresh()
}

/** Today's orders and the older ones, each with all its lines. */
async function collect(kind: OrderKind): Promise<object[][]> {
  const { head, lines } = ORDERS[kind]
  const today: Keys[] = await (kind === 'direct' ? queryDirectOrderData() : querySaleOrderData())
  const older = await select<Keys>(
    `SELECT * FROM ${head} WHERE id IN (SELECT id FROM pxa_unsent) AND NOT instr(created, ?) ORDER BY created DESC`,
    [getDateForNDay(0)],
  )
  return Promise.all(
    [today, older].map(async (heads) => {
      const found = await transact(heads.map((order) => linesOf(kind, order, false)))
      return heads.map((order, at) => (found[at]!.length > 0 ? { ...order, [lines]: found[at] } : order))
    }),
  )
}

async function post(kind: OrderKind, orders: Keys[]): Promise<'accepted' | 'refused' | 'no answer'> {
  let answered = true
  for (const { id } of orders) uploading.add(id)
  try {
    const reply = await runAction({
      path: ORDERS[kind].upload,
      body: orders,
      refused: '上传失败：',
      failed: () => ((answered = false), '系统错误!'),
    })
    if (!reply) return answered ? 'refused' : 'no answer'
    // An order that can't be removed is sent again; the server knows it by its `tempId`.
    await removeOrders(kind, orders).catch((error: Error) => console.info(error.message))
    return 'accepted'
  } finally {
    for (const { id } of orders) uploading.delete(id)
  }
}
