import { ROOT } from '@/app/config'
import { deviceUUID } from '@/platform/device'
import { connectionType } from '@/platform/network'
import { http } from './http'
import { queryLocationByPosition } from './position'

/** Tells the server where and on what the app was started. The user notices nothing of it. */
export async function loginLog(): Promise<void> {
  const place = await currentPlace()
  const text = `${place ? '' : '无地址信息'}登录日志记录`
  const body = { ...place, netWorkType: connectionType(), platform: ROOT.CLIENT_TYPE, token: deviceUUID() }
  try {
    const { success } = await http.post('/mobile/log/createLoginLog', body)
    console.info(text + (success ? '成功！' : '失败！'))
  } catch {
    console.info(`${text}失败！`)
  }
}

async function currentPlace() {
  let outcome = await queryLocationByPosition()
  // A receiver often finds itself at the second attempt; a user who refused is not asked again.
  if (outcome.state === 'unavailable') outcome = await queryLocationByPosition()
  if (outcome.state !== 'found') return undefined
  const { province, city, district, street, addr } = outcome.position
  return { province, city, address: district + street + addr }
}
