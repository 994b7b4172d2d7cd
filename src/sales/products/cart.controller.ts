import { computed, watch } from 'vue'
import { agreed, showAlert } from '@/app/alert'
import { emit, isHeard, on } from '@/app/events'
import { digits, isEmpty, readNumber } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { later } from '@/app/state'
import type { CountRule } from '@/goods/counts'
import type { CartLine } from '@/goods/products'
import { keepCart, readCart } from './kept'
import type { CatalogueProduct } from './product'

export type ShopLine = CartLine & CatalogueProduct & { selectFlag: boolean }

export interface ShopCart {
  shopCartNavigator: PageStack
  shoppingCartItem: ShopLine[]
  /** Of the selected lines. */
  totalAmount: number
  /** What "全选" does next is the opposite. */
  alls: boolean
  selectall(): void
  delectProduct(id: string): Promise<void>
  clearShopCarAll(): Promise<void>
  shopCartGenerateOrder(): void
}

/** At least one of each; an emptied field counts as nothing until something is typed. */
export const AT_LEAST_ONE: CountRule = {
  clean: (text) => digits(text).replace(/^0+/, ''),
  step: (value, by) => (isEmpty(value) ? 1 : Math.max(1, Math.trunc(readNumber(value)) + by)),
}

const cents = (amount: unknown) => Math.round((readNumber(amount) || 0) * 100) / 100

export const totalOf = (lines: readonly ShopLine[]): number =>
  lines.reduce((sum, { selectFlag, proPrice, qty }) => (selectFlag && !isEmpty(qty) ? sum + cents(proPrice) * Math.trunc(readNumber(qty)) : sum), 0)

const sure = () => agreed('是否确认执行该操作?', '提示')

export function cartController(screen: ShopCart): void {
  const stack = createStack()
  /** What was handed to an order last. */
  let prodLists: ShopLine[] = []
  const without = (gone: readonly string[]) => {
    screen.shoppingCartItem = screen.shoppingCartItem.filter(({ id }) => !gone.includes(id))
    // At once: a saved order takes this screen away before anything that waits could run.
    keepCart(screen.shoppingCartItem)
  }

  /** On a slow phone the order's page takes its time to come. */
  function handOver(): void {
    const order = stack.pages.at(-1)
    const send = () => {
      if (!order || !stack.pages.includes(order)) return
      if (isHeard('shopCartTurnNewOrder')) emit('shopCartTurnNewOrder', prodLists)
      else later(send, 100)
    }
    later(send, 100)
  }

  Object.assign(screen, {
    shopCartNavigator: stack,
    shoppingCartItem: readCart().map((line) => ({ ...line, selectFlag: false })),
    totalAmount: computed(() => totalOf(screen.shoppingCartItem)) as unknown as number,
    alls: false,
    selectall() {
      if (!screen.shoppingCartItem.length) return
      screen.alls = !screen.alls
      for (const line of screen.shoppingCartItem) line.selectFlag = screen.alls
    },
    async delectProduct(id) {
      if (await sure()) without([id])
    },
    async clearShopCarAll() {
      if (await sure()) screen.shoppingCartItem = []
    },
    shopCartGenerateOrder() {
      prodLists = screen.shoppingCartItem.filter(({ selectFlag }) => selectFlag)
      if (!prodLists.length) return showAlert('请选择产品')
      stack.pushPage('html/order/order.new')
      handOver()
    },
  } satisfies Partial<ShopCart>)
  watch(() => screen.shoppingCartItem, keepCart, { deep: true, immediate: true })
  on('shopCartGenerateOrdersSuccess', without)
}
