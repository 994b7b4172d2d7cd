import { ROOT } from '@/app/config'
import { addLogToArray, localLog, storeLog } from '@/app/log'
import { http, type HttpFailure } from './http'

const TEN_MINUTES = 600_000

/** Sends the error log from time to time, for the life of the page. The next turn never depends on this one. */
export function recyleUpdate(): void {
  setTimeout(() => void upload().finally(recyleUpdate), TEN_MINUTES)
}

/** Sends what the log holds now. Only what the server has confirmed leaves the log. */
export async function upload(): Promise<void> {
  const sent = localLog.length
  if (!ROOT.__ONLINE__ || !sent) return
  const localLogInfo = localLog.map(({ log }) => `${log}\n`).join('')
  try {
    const reply = await http.post('/mobile/log/insert', { localLogInfo })
    if (!reply.success) return note('提交失败!', reply)
    localLog.splice(0, sent)
    storeLog()
  } catch (failure) {
    note('系统错误!', (failure as HttpFailure).data ?? '')
  }
}

function note(text: string, reply: unknown): void {
  addLogToArray(text)
  addLogToArray(reply, 2)
}
