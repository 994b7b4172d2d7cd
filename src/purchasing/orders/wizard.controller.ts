import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { deepCopy, isEmpty, isEmptyObject } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { passes, type Check } from '@/forms/checks'
import { gotoMenu } from '@/navigation/menus'
import { pick } from '@/pickers/protocol'
import { runAction } from '@/services/action'
import { getCreditBalance, type CreditBalance } from '@/services/credit'
import { notes } from '@/services/notes'
import { runQuery } from '@/services/query'
import type { DealerAddress } from '../addresses'
import { confirmed, givesUp, says } from '../answers'
import { isOver, NO_LIMIT } from '../cutoff'
import { countOrderAmount, countRowAmount, exceeds, isNormal, isOverCredit, payable } from './amounts'
import { queryLimit, queryLines, querySettlements } from './queries'
import type { PurchaseLine, PurchaseOrder, Settlement } from './records'
import { freshOrder, type WizardOpener } from './wizard'

export interface PurchaseWizard extends WizardOpener {
  dmsPurchaseOrderNewNavigator: PageStack
  title: string
  /** From 1 to 3. */
  currentStepIndex: number
  /** Today's end of orders for the address: "HH:mm:ss" or `NO_LIMIT`. */
  orderLimitTime: string
  /** What the settlements have left. */
  costTotalAmount: number
  /** Its own copy: the shared one is empty while it loads. */
  creditBalance: CreditBalance
  selectAddress(): Promise<void>
  /** After the count of a line has changed. */
  counted(line: PurchaseLine): void
  removeLine(line: PurchaseLine): void
  clearSelectProduct(): Promise<void>
  next(): Promise<void>
  previous(): Promise<void>
  submitOrder(): Promise<void>
  goBack(): Promise<void>
}

const TRANSFER = '/dmsapp/normalOrder/normalOrderToSiebel'
const OVER_CREDIT = '订单合计金额应小于可用信控余额，请调整！'

/** What orders are placed against that the server may not have tied to it, by order. */
const unattached = notes<Settlement[]>('unattachedSettlements')

const HEAD: Check<PurchaseOrder>[] = [
  { field: 'receiveAddrName', wrong: ({ receiveAddr }) => isEmpty(receiveAddr), text: '请选择收货地址' },
  { field: 'orderDay', text: '请选择下单时间' },
]

/** An order to the firm, new or changed, in three steps that each save what they ask for. */
export function dmsPurchaseOrderNewController(screen: PurchaseWizard): void {
  const { purchaseOrderItem: given, pushTopNavigator: below, selectedCostList: chosen } = screen
  const isOpen = stillOpen()
  const stack = createStack()
  const isNew = isEmptyObject(given)
  /** The head as the server has it: what is left unsubmitted is no news to anybody. */
  let stored = given
  /** The server does not know yet what the new order is placed against. */
  let isUnattached = chosen.length > 0

  Object.assign(screen, {
    dmsPurchaseOrderNewNavigator: stack, title: isNew ? '新建订单' : '修改订单', currentStepIndex: 1, orderLimitTime: NO_LIMIT,
    purchaseOrderItem: { ...freshOrder(), ...deepCopy(given), ...(isUnattached && { settlements: deepCopy(chosen), orderType: chosen[0]!.orderType }) },
    costTotalAmount: payable(chosen), creditBalance: root.acctCreditBalance,
  })
  const order = () => screen.purchaseOrderItem
  const lines = () => order().normalOrderItems ?? []

  function setLines(some: PurchaseLine[]) {
    order().normalOrderItems = some
    countOrderAmount(order())
  }
  async function readLimit() {
    screen.orderLimitTime = (await queryLimit(order().receiveAddrId, says('查询当天下单截至时间出错：'))) ?? screen.orderLimitTime
  }
  const readCredit = () => getCreditBalance(order().receiveAddrId, () => (screen.creditBalance = root.acctCreditBalance))

  async function readSettlements() {
    const { id } = order()
    if (!id || isNormal(order())) return
    const left = await unattached.read(id)
    if (left) isUnattached = true
    const settlements = left ?? (await querySettlements(id))
    if (!settlements) return
    order().settlements = settlements
    screen.costTotalAmount = payable(settlements)
  }

  async function readMainAddress() {
    const reply = await runQuery<Pick<DealerAddress, 'id' | 'addr' | 'addressName'> | null>({
      path: '/dms/pick/queryAddrById', params: { id: root.user.addrId }, ...says('查找主要地址失败：', '查找主要地址出错：'),
    })
    // Another one may have been chosen by now.
    if (!reply?.result || order().receiveAddr) return
    const { id, addr, addressName } = reply.result
    Object.assign(order(), { receiveAddrId: id, receiveAddr: addr, receiveAddrName: addressName })
    await readLimit()
  }

  screen.selectAddress = async () => {
    const address = await pick('html/DMS/purchaseOrder/address.list', stack, {})
    if (address === undefined || address?.id === order().receiveAddrId) return
    const { id = '', detailAddress = '', addressName = '', priceListId = '' } = address ?? {}
    Object.assign(order(), { receiveAddrId: id, receiveAddr: detailAddress, receiveAddrName: addressName, priceListId })
    if (address) await Promise.all([readLimit(), readCredit()])
  }

  screen.counted = (line) => {
    countRowAmount(line)
    countOrderAmount(order())
  }
  screen.removeLine = (line) => setLines(lines().filter((each) => each !== line))
  screen.clearSelectProduct = async () => {
    const isTicked = ({ selectedFlag }: PurchaseLine) => selectedFlag
    if (lines().some(isTicked) && (await confirmed('确认清楚所选产品吗？'))) setLines(lines().filter((line) => !isTicked(line)))
  }

  async function attach(): Promise<boolean> {
    const { id, acctId, settlements = [] } = order()
    // The wizard may be left before it succeeds, and the order opened again.
    await unattached.write(id!, deepCopy(settlements))
    const body = { id, acctId, settlements: settlements.map((each) => ({ id: each.id })) }
    const isAttached = Boolean(await runAction({ path: '/dmsapp/settlement/settleOfActiveOrderInsert', body, ...says('费用与订单进行关联操作出错：') }))
    if (isAttached) await unattached.drop(id!)
    return isAttached
  }

  async function saveHead() {
    if (!passes(order(), HEAD)) return
    // Sent before they are here, the order would lose them.
    await known
    // A new order has no id: the server gives it one, and might take an unknown one for an order to be changed.
    const sent = { ...order() }
    const reply = await runAction<PurchaseOrder>({ path: '/dmsapp/normalOrder/upsert', about: screen, body: sent, ...says('保存订单头失败：', '保存订单头出错：') })
    if (!reply) return
    const isFirst = sent.dataOperationType === 'new'
    const { id } = reply.result
    screen.purchaseOrderItem = { ...reply.result, ...sent, id, dataOperationType: 'update' }
    const saved = (stored = reply.result)
    if (!isFirst) setTimeout(() => emit('dmsPurchaseOrderUpdate', saved), 1000)
    if (isUnattached && !(await attach())) return
    isUnattached = false
    if (!isFirst) {
      // Without them the next step would replace lines that the user has not seen.
      const stored = await queryLines(id!)
      if (!stored) return
      setLines(stored)
    }
    screen.currentStepIndex = 2
  }

  /** True when today's orders are closed: then there is nothing left to do here. */
  function isTooLate(consequence: string): boolean {
    if (!isOver(screen.orderLimitTime)) return false
    showAlert(`当前时间已经超过今日截至下单时间：${screen.orderLimitTime} ，${consequence}`)
    gotoMenu('dmsPurchaseOrder')
    return true
  }

  function refusal(): string | undefined {
    if (!lines().length) return '请添加产品'
    const ordered = lines().filter(({ qty }) => Number(qty) > 0)
    if (!ordered.length) return '请添加产品数量'
    setLines(ordered)
    const { costTotalAmount: most, creditBalance } = screen
    if (!isNormal(order()) && most > 0 && exceeds(order().beforeAmount, most)) return '活动订单合计金额应小于可下单金额，请调整！'
    return creditBalance.creditMode !== 0 && isOverCredit(order(), creditBalance) ? OVER_CREDIT : undefined
  }

  async function saveOrderItem() {
    if (isTooLate('不可以添加产品')) return
    const reason = refusal()
    if (reason) return showAlert(reason)
    const reply = await runAction<PurchaseOrder>({ path: TRANSFER, about: screen, body: { ...order(), attr1: 'Update', attr2: 'N' }, ...says('') })
    if (!reply) return
    screen.purchaseOrderItem = { ...reply.result, dataOperationType: 'update' }
    countOrderAmount(order())
    const gifts = order().giftOrder?.[0]?.normalOrderItems
    if (gifts?.length) order().giftItems = gifts
    await readSettlements()
    screen.currentStepIndex = 3
  }

  /** `isAgreed`: the user knows that the policy has changed. Only what is sent says so: a refusal leaves the order as it was. */
  async function submit(isAgreed = false): Promise<void> {
    if (isOverCredit(order(), screen.creditBalance)) return showAlert(OVER_CREDIT)
    if (isTooLate('不可提交')) return
    const body: PurchaseOrder = { ...order(), attr1: 'Submit', ...(isAgreed && { attr2: 'Y', status: 'To Be Approved' }) }
    // They are in the gift order.
    if (body.giftOrder?.[0]?.normalOrderItems?.length) delete body.giftItems
    const reply = await runAction<{ attr4?: string; attr5?: string } | null>({ path: TRANSFER, about: screen, body, ...says('提交订单失败：', '提交订单出错：') })
    // After a long wait the user may be elsewhere.
    if (!reply || !isOpen()) return
    const { attr4 = '', attr5 } = reply.result ?? {}
    if (isNormal(order()) && attr5 === 'Y') return (await confirmed(attr4)) ? submit(true) : undefined
    gotoMenu('dmsPurchaseOrder')
    showAlert('订单提交成功')
  }

  async function stepBack() {
    if (screen.currentStepIndex === 3) {
      delete order().giftItems
      delete order().giftOrder
    } else if (lines().length && !(await givesUp())) return
    screen.currentStepIndex--
  }

  // One lock for all of them: a step back must not cross one forward that still waits for its answer.
  const move = oneAtATime((step: () => Promise<void>) => step())
  screen.next = () => move(screen.currentStepIndex === 1 ? saveHead : saveOrderItem)
  screen.submitOrder = () => move(submit)
  screen.previous = () => move(stepBack)
  screen.goBack = async () => {
    if (screen.currentStepIndex > 1 && !(await givesUp())) return
    below.popPage()
    emit('dmsPurchaseOrderUpdate', stored)
  }

  void readCredit()
  const known = readSettlements()
  void (isNew ? readMainAddress() : readLimit())
}
