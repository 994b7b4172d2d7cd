import { onScopeDispose } from 'vue'
import { showNotice } from '@/app/alert'
import { runAction, type ServerAction } from '@/services/action'

/**
 * Saves the order of a new form. Whoever leaves that after a try without an answer is told that the order may be there: made from
 * the cart or during a visit it shows in no list below, and he would order again.
 */
export function savesNewOrder(): (order: ServerAction) => Promise<boolean> {
  let mayBeThere = false
  onScopeDispose(() => mayBeThere && showNotice('未收到答复，订单可能已保存。请先到订单列表查看，不要重复下单！'))
  return async (order) => {
    const isSaved = Boolean(await runAction({ ...order, unsure: () => (mayBeThere = true) }))
    if (isSaved) mayBeThere = false
    return isSaved
  }
}
