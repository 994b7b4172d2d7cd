/*
 * Puts the notices into the store once and the same set of messages for each employee, dated back
 * from today; employees must be seeded before it runs, or nobody gets messages.
 */
import type { Seeder } from './world.ts'

/** Days ago, kind, title, text, and for whom where it is not for everybody. */
const NOTICES = [
  [1, 'Product', '希腊酸奶205g新品上市', '<p>即日起全渠道铺货，请在本周内完成A级网点陈列，并拍照上传。</p>'],
  [3, 'Policy', '冷链检查通知', '<p>请检查每家网点的冰柜温度，低温奶须保持在<b>2至6摄氏度</b>。</p>'],
  [6, 'Company', '本月销售例会安排', '<p>周五上午九点，南京办事处二楼会议室。</p>', 'ORG-NJ'],
  [12, 'Policy', '临期产品处理办法更新', '<p>剩余保质期不足三分之一的产品请及时登记批次。</p>'],
  [20, 'Company', '江苏大区优秀业务代表名单', '<p>祝贺张伟、郑浩等八位同事。</p>'],
] as const

const MESSAGES = [
  [0, '08:05', '您今天有 6 家网点需要拜访。', 'N'],
  [0, '09:40', '订单已审核通过，预计明日送达。', 'N'],
  [1, '17:20', '网点“福满超市”的位置变更已通过审批。', 'N'],
  [2, '10:15', '本月拜访达成率 82%，请继续加油。', 'Y'],
  [5, '14:30', '请在月底前完成经销商库存盘点。', 'Y'],
] as const

export const news: Seeder = ({ store, day, past }) => {
  // A notice runs for sixty days: one from 3 days ago starts at day -3 and ends at day 57. Those
  // without an organisation get an empty `orgId`.
  NOTICES.forEach(([ago, anneType, captions, contents, orgId = ''], index) =>
    store.put('notice', {
      id: `NT-${index + 1}`, captions, contents, anneType, anneStatus: 'Published', orgId,
      publishDate: past(ago, '09:00'), startDate: day(-ago), endDate: day(60 - ago),
    }),
  )
  for (const { id: userId } of store.list('emp')) {
    MESSAGES.forEach(([ago, time, pushNote, isRead], index) =>
      store.put('message', { id: `MS-${userId}-${index + 1}`, userId, pushNote, isRead, created: past(ago, time) }),
    )
  }
}
