import { showAlert } from '@/app/alert'
import { root } from '@/app/state'
import { mayDropOrders } from '@/navigation/leave'
import type { OrderKind } from '@/offline/kinds'
import { updateDirectOrder } from '@/services/lov'

/** The offline store, with the database behind it, loads when it is first used. */
export const store = () => import('@/offline/sqliteService')

export async function downloadAll(): Promise<void> {
  if (root.user.appId === 'corvel') void updateDirectOrder()
  await (await store()).downAllData()
}

/** `refreshed` runs when the server's copies have taken the place of what was sent. */
export async function upload(kind: OrderKind, refreshed?: () => unknown): Promise<void> {
  const { uploadOrders, downAllData } = await store()
  await uploadOrders(kind, () => downAllData().then(refreshed))
}

/** Sends the orders that the user's edition takes offline. */
export const uploadAll = () => upload(root.user.appId === 'corvel' ? 'direct' : 'sales')

export async function clearAll(): Promise<void> {
  if (!(await mayDropOrders())) return
  const { clearDataBase, deleteDataBase, initDataBase } = await store()
  await clearDataBase()
  await deleteDataBase()
  showAlert((await initDataBase()) ? '清空离线数据成功' : '清空离线数据失败')
}

export async function dropAll(): Promise<void> {
  if (!(await mayDropOrders())) return
  const { deleteDataBase } = await store()
  showAlert((await deleteDataBase()) ? '删除离线数据表成功' : '删除离线数据表失败')
}
