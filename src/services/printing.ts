import { showAlert } from '@/app/alert'
import { reasonOf } from '@/app/helpers'
import { NotAvailable } from '@/platform/phone'
import { print } from '@/platform/printer'

/** Prints, and tells the user how it went. False when nothing was printed. */
export async function printAndTell(...job: Parameters<typeof print>): Promise<boolean> {
  try {
    await print(...job)
  } catch (reason) {
    showAlert(reason instanceof NotAvailable ? '只有app支持此功能，请下载app使用！' : reasonOf(reason))
    return false
  }
  showAlert('打印成功！')
  return true
}
