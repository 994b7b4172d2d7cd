import { recordsIn } from '../../body.ts'
import type { Call } from '../../call.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { DIRECT_ORDER } from '../../goods.ts'
import { linesOf } from '../../saving.ts'
import { enterDirectOrder } from './directOrders.ts'
import type { Row } from '../../store.ts'
import { orderTypes } from '../reference.ts'

/** Nothing is left of what was ordered of a type. */
const isGone = (lines: Row[]) => lines.length > 0 && lines.every(({ dataOperationType }) => dataOperationType === 'delete')

/**
 * Several direct orders of a store at once, one for each type. Sent again after a lost answer, perhaps with other counts,
 * they take the place of what had arrived: the lines name the order that they belong to.
 */
function fastInsert(call: Call): void {
  const { store, user, body } = call
  const { fastList, ...head } = body
  store.transaction(() => {
    for (const { orderType, orderItemList } of recordsIn(fastList)) {
      const lines = recordsIn(orderItemList)
      const id = String(lines[0]?.headId ?? '')
      const type = orderTypes.find(({ orderTypeCode }) => orderTypeCode === orderType) ?? refuse('订单类型不正确')
      const old = store.get('directOrder', id)
      if (old?.status === 'New' && old.createdBy === user.id) {
        for (const line of linesOf(store, DIRECT_ORDER.lines, id)) store.remove('directOrderItem', line.id)
        if (isGone(lines)) store.remove('directOrder', id)
      }
      // One that was submitted meanwhile is still there: whoever wants it gone is told.
      if (isGone(lines) && !store.get('directOrder', id)) continue
      const { orderTypeVal, orderMainType } = type
      enterDirectOrder({ ...head, id, status: 'New', orderType, orderTypeVal, orderMainType, orderItemList }, call)
    }
  })
}

export const quickOrders: Family = (api) => api.post('/mobile/directOrder/fastInsert', fastInsert)
