import { showAlert } from '@/app/alert'
import type { PhotoList } from './photoList.controller'

/** The lists on the screen and the records that they belong to, some of which have several. */
export const openLists = new Map<PhotoList, string | undefined>()

/**
 * Asked before a record is saved or submitted: whether the server has all photos that the screen shows of it, and of
 * others that go with it. If not, the user is told: they would be missing.
 */
export function photosArrived(...owners: (string | undefined)[]): boolean {
  const lists = [...openLists].flatMap(([list, owner]) => (owner && owners.includes(owner) ? list : []))
  const states = lists.flatMap(({ picList }) => picList.map(({ state }) => state))
  if (states.includes('sending')) showAlert('图片正在上传中')
  else if (states.includes('failed')) showAlert('有照片未上传，请点击照片重试或删除后再提交')
  else return true
  return false
}
