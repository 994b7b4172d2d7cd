/** All operations of the offline store. Import it lazily where a screen may do without. */
export { clearDataBase, deleteDataBase, followPosition, initDataBase, insertUpdateTime, insertUser, queryUserData } from './store'
export * from './queries'
export * from './downloads'
export {
  countUnsentOrders, deleteDirectOrderData, deleteSaleOrderData, deleteSaleOrderItemData, discardOrder, isUnsent, saveDirectOrderData,
  saveDirectOrderItemData, saveOrder, saveSaleOrderData, saveSaleOrderItemData,
} from './orders'
export { uploadOrders } from './upload'
