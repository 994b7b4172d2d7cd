import { getDateForNDay } from '@/app/helpers'
import { root } from '@/app/state'
import { because } from '@/services/action'
import type { Envelope } from '@/services/http'
import { runQuery } from '@/services/query'
import { isOver } from '../cutoff'
import type { Plan } from './records'

/** Until when plans for an address are taken today; nothing where that can't be told, and the user knows. */
export const queryPlanLimit = async (address: string | undefined): Promise<string | undefined> =>
  (await runQuery<unknown, Envelope & { reqTime: string }>({
    path: '/dms/reqTime/queryReqLimitTime', body: { attr1: address }, refused: because('获取下单限制时间失败，请联系管理员:'), failed: '系统错误！',
  }))?.reqTime

/** Whether a plan of today, or an older one, can no longer be changed; nothing where that can't be told. */
export async function isPlanClosed({ orderDay = '' }: Plan): Promise<boolean | undefined> {
  const { addrId } = root.user
  if (!addrId || orderDay > getDateForNDay(0)) return false
  const limit = await queryPlanLimit(addrId)
  return limit === undefined ? undefined : isOver(limit)
}
