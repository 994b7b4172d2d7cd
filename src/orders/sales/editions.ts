/** The two homes of sales orders: with the firm's staff, and with the dealers who supply the outlets. */
export const EDITIONS = {
  staff: {
    menu: 'order',
    types: 'html/order/select.order.type',
    offered: 'html/order/order.add.product',
    suggested: 'html/order/order.auto.add.product',
  },
  dealer: {
    menu: 'dmsOrder',
    types: 'html/DMS/order/select.order.type',
    offered: 'html/DMS/order/order.add.product',
    suggested: 'html/DMS/order/order.auto.add.product',
  },
} as const

export type EditionName = keyof typeof EDITIONS
