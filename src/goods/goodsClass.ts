import { showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { homepageNavigator } from '@/navigation/container'
import { pick } from '@/pickers/protocol'

/** The classes of which goods are shown; empty for all. */
export interface GoodsClass {
  descLogisBill: string
  descTypeBill: string
}

/** Lets the user choose the big class, without which there is no small one. True when he has chosen. */
export async function chooseBigClass(chosen: GoodsClass): Promise<boolean> {
  const row = await pick('order.type.big.pick', homepageNavigator, { currentSelectOrderTypeBig: chosen.descLogisBill })
  if (row !== undefined) Object.assign(chosen, { descLogisBill: row?.descLogisBill ?? '', descTypeBill: '' })
  return row !== undefined
}

export async function chooseSmallClass(chosen: GoodsClass): Promise<boolean> {
  const { descLogisBill, descTypeBill } = chosen
  if (isEmpty(descLogisBill)) {
    showAlert('请先选择产品大类！')
    return false
  }
  const row = await pick('order.type.small.pick', homepageNavigator, { currentSelectOrderTypeSmall: descTypeBill }, { descLogisBill })
  if (row !== undefined) chosen.descTypeBill = row?.descTypeBill ?? ''
  return row !== undefined
}
