import { told } from '@/services/action'
import { http } from '@/services/http'
import { getId } from '@/services/ids'

/**
 * Stores an address that a record brings along while it is new itself. Nobody waits for it. Sent again with the
 * next attempt only where it was refused or has changed, it stays one.
 */
export function ownAddress(addrType: string): (fields: object) => void {
  let id: string | undefined
  let sent: string | undefined
  return (fields) => {
    id ??= getId()
    const body = { ...fields, id, addrType, isEffective: 'Y', dataOperationType: 'new' }
    const now = JSON.stringify(body)
    if (sent === now) return
    sent = now
    void told(() => http.post('/mobile/accntAddress/upsert', body), { refused: '保存地址失败:', failed: '系统错误！' }, () => undefined).then((reply) => {
      if (!reply && sent === now) sent = undefined
    })
  }
}
