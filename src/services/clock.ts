import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { http } from './http'

const CLOCK_LIMIT = 300_000

/** Measures how far the phone's clock is from the server's. False without an answer: the last measurement then holds. */
export async function measureClock(): Promise<boolean> {
  try {
    const reply = await http.get<string | number>('/mobile/user/getServiceTime')
    const server = readInstant(reply.result)
    if (!reply.success || Number.isNaN(server)) return false
    ROOT.DATEMIDDLE = server - Date.now()
    return true
  } catch {
    return false
  }
}

/** Measures the clock, and tells the user of a phone that is far off. */
export async function getServiceTime(): Promise<void> {
  if ((await measureClock()) && Math.abs(ROOT.DATEMIDDLE) > CLOCK_LIMIT) {
    showAlert('手机本地时间与实际时间差异较大，请注意修改')
  }
}

const readInstant = (value: string | number): number =>
  typeof value === 'number' ? value : Date.parse(value.replace(' ', 'T'))
