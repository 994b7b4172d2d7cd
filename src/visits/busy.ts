import { getNowDateShort } from '@/app/helpers'
import { root } from '@/app/state'
import { ask } from '@/platform/dialogs'
import type { Envelope } from '@/services/http'
import { runQuery } from '@/services/query'
import type { OpenVisit, Visit } from './records'

/** Refuses to begin a coaching while another one of today is still under way. */
export async function noOpenCoaching(): Promise<boolean> {
  const text = '查询是否存在未完成的协防数据出现系统错误'
  const reply = await runQuery<never, Envelope & { total: number }>({
    path: '/qz/visitAssist/queryExistAssisting',
    params: { ownerId: root.user.postn_id, currentDate: getNowDateShort() },
    refused: () => text,
    failed: text,
  })
  if (!reply) return false
  if (reply.total > 0) void ask({ title: '提示', message: '您今天有尚未完成的协防，请先完成', buttons: ['确定'] })
  return !(reply.total > 0)
}

/** Refuses a sign-in while the user is still at another outlet today, and names it. */
export const noOtherVisit =
  (refused: (reason: string) => string) =>
  async ({ visitData, kind }: OpenVisit): Promise<boolean> => {
    const reply = await runQuery<Visit[] | null>({
      path: '/qz/visitRecords/queryAll',
      params: { postnId: root.user.postn_id, visitType: kind.visitType, status: 'visitting', currentDate: getNowDateShort() },
      refused,
      failed: '查找当天是否存在拜访中的拜访出错',
    })
    if (!reply) return false
    const other = reply.result?.filter(({ id }) => id !== visitData.id).at(-1)
    if (!other) return true
    void ask({ title: '提示', message: `请先完成上一个网点：‘${other.dotName}’的拜访`, buttons: ['确定'] })
    return false
  }
