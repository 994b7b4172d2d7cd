/*
 * Copies each order that is neither new nor a return, with its lines, to four weeks earlier and
 * closes it. The copies get ids ending in -F and refer to each other by these, so the originals
 * stay as they are.
 */
import { isReturn } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

const WEEKS = 4

/** What outlets ordered four weeks ago, long delivered: figures of last month need some. */
export const formerOrders: Seeder = ({ store, day }) => {
  const today = new Date(day(0)).getTime()
  // A time three days ago becomes the same time of day 31 days ago; an empty one stays empty.
  const back = (time: unknown) => {
    const text = String(time ?? '')
    return text && day(Math.round((new Date(text.slice(0, 10)).getTime() - today) / 86_400_000) - 7 * WEEKS) + text.slice(10)
  }
  const earlier = (row: Row, ...dates: string[]) => Object.fromEntries(dates.map((field) => [field, back(row[field])]))
  // The filter builds its own list before the first put, so copies aren't copied again.
  const orders = store.list('order').filter((order) => order.orderStatus !== 'New' && !isReturn(order))
  for (const order of orders) {
    const id = `${order.id}-F`
    const times = earlier(order, 'created', 'lastUpdated', 'submitDate', 'comfirmDate', 'loadingDate', 'requiredDate')
    store.put('order', {
      ...order, ...times, id, orderStatus: 'Closed',
      orderNo: `XS${String(times.created).slice(0, 10).replaceAll('-', '')}${String(order.orderNo).slice(-4)}`, flowStatus: '',
    })
    for (const line of store.list('orderItem').filter(({ orderId }) => orderId === order.id)) {
      store.put('orderItem', { ...line, ...earlier(line, 'created', 'lastUpdated'), id: `${line.id}-F`, orderId: id, headId: id })
    }
  }
}
