/*
 * Writes the table's plans into the store as `workplan` rows for the users of either module, dated
 * relative to today. The user's first position supplies the organisation and the accounts, so
 * positions, organisations and accounts must be stored beforehand.
 */
import { usersOf } from './attendance.ts'
import type { Seeder } from './world.ts'

/** Type, period, state, first day counted from today, and what is to be done; `%` stands for a customer. */
const PLANS = [
  ['客户拜访', '月计划', '已完成', -35, '走访%，了解本季销售情况'],
  ['市场活动', '周计划', '已完成', -12, '%新品试饮活动的场地与物料确认'],
  ['会议', '日计划', '已完成', -6, '参加区域月度例会，汇报重点客户进展'],
  ['客户拜访', '周计划', '进行中', -2, '回访%，核对陈列与库存'],
  ['资料整理', '周计划', '进行中', -1, '更新%的联系人和送货地址'],
  ['市场活动', '周计划', '未开始', 3, '与%商定节日堆头陈列'],
] as const

/** What everybody plans who has one of the two modules. */
export const workplans: Seeder = ({ store, day, past }) => {
  for (const code of ['workplan', 'vorlani_workplan']) {
    const isPartner = code !== 'workplan'
    for (const { id: createdBy, postns: [postnId] } of usersOf(store, code)) {
      const { orgId, postnName: position } = store.get('postn', postnId)!
      const customers = store.list('account').filter((row) => row.postnId === postnId)
      PLANS.forEach(([type, periodType, status, from, content], number) => {
        // Customers are taken in turn; with none, `number % 0` is NaN, `customer` is undefined and
        // the text falls back to '客户'.
        const customer = customers[number % customers.length]
        // Created the evening before the first day, yesterday at the latest: -35 gives 36 days
        // ago, 3 gives max(1, -2) = 1.
        const created = past(Math.max(1, 1 - from), '17:30')
        store.put('workplan', {
          id: `WP-${createdBy}-${number + 1}`, type, periodType, status, begin_time: day(from),
          dec: content.replace('%', isPartner || !customer ? '客户' : String(customer.acctName)),
          isWarm: from > 0 ? 'Y' : 'N', warmDt: from > 0 ? `${day(from)} 08:30` : '',
          ...(isPartner && customer && {
            accnt: customer.acctName, accntID: customer.id, organization: store.get('org', orgId)!.name, position,
          }),
          createdBy, postnId, orgId, created, lastUpdated: created,
        })
      })
    }
  }
}
