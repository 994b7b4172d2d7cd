/*
 * Stores the daily reports listed below, with their photos, likes and replies as rows of their own
 * that point back to the report's id. Times are relative to today, so the reports stay recent
 * whenever the seeder runs. Authors, and whoever is answered, are looked up as employees, and an
 * author's first position gives the organisation; these rows must exist beforehand.
 */
import type { Seeder } from './world.ts'

/**
 * Author and days ago together form the report's id, so one person can have only one report for a
 * day. Optional parts left out become empty text, zero or an empty list when stored.
 */
interface Report {
  by: string
  ago: number
  time: string
  note: string
  /**
   * Ends up in the field noteTitle, and the idea below in simpleNote.
   */
  problem?: string
  idea?: string
  isShared?: true
  /**
   * Only a number: the images all show the same sample picture.
   */
  photos?: number
  likedBy?: string[]
  /** Who wrote what, and to whom where it answers somebody. */
  replies?: [by: string, text: string, to?: string][]
}

/**
 * Short names for employee ids, so that the table below reads as a conversation. The order of
 * names must match the order of ids.
 */
const [ZHANG, LI, WANG, SUN, ZHOU, WU, ZHENG, QIAN] = ['EMP-01', 'EMP-02', 'EMP-03', 'EMP-06', 'EMP-07', 'EMP-08', 'EMP-09', 'EMP-10'] as const

/** The latest first. */
const REPORTS: Report[] = [
  {
    by: ZHANG, ago: 1, time: '17:40', isShared: true, photos: 5, likedBy: [LI, SUN, WANG],
    note: '今天拜访6家网点，希腊酸奶新上架4家。\n鑫源生活超市（龙蟠路店）同意把纯牛奶移到入口端架，已完成陈列。',
    problem: '顺发食品店的冰柜温度偏高，在8度左右，已报修。',
    idea: '新品最好配小份试饮，店主更愿意进货。',
    replies: [
      [SUN, '端架陈列的照片很清楚，我明天照着做。'],
      [LI, '陈列做得好。冰柜什么时候能修好？'],
      [ZHANG, '师傅说周四上午到店。', LI],
    ],
  },
  {
    by: SUN, ago: 1, time: '18:05', isShared: true, photos: 2, likedBy: [ZHANG], note: '走访秦淮5家网点，福满烟酒店补货纯牛奶10箱。',
    problem: '两家店反映袋装奶到货晚，影响早餐时段销售。',
  },
  {
    by: ZHOU, ago: 1, time: '17:20', note: '江北片区盘点库存，康宁便利店有3箱酸奶临期，已安排促销。', idea: '临期品希望能提前一周提醒。',
    replies: [[LI, '临期数量请同时登记批次。']],
  },
  {
    by: WANG, ago: 1, time: '18:30', isShared: true, photos: 3, likedBy: [LI, QIAN],
    note: '万客来大卖场成贤街店完成周末堆头，家和超市升州路店对账结束。', idea: '大卖场周末人多，建议增加一名导购。',
  },
  {
    by: LI, ago: 2, time: '18:10', isShared: true, likedBy: [ZHANG, ZHOU],
    note: '协同张伟拜访城区网点，检查冷链和价签。下午召开区域周会，布置希腊酸奶铺货。', problem: '仍有三成网点价签没有更新。',
  },
  { by: ZHANG, ago: 2, time: '17:55', likedBy: [LI], note: '拜访5家网点，回访万佳生活超市的退货问题，已协商换货。' },
  { by: ZHENG, ago: 2, time: '17:30', isShared: true, note: '苏州观前街片区新开发网点1家，首单纯牛奶5箱。', replies: [[WU, '新网点的地址请补到系统里。']] },
  { by: SUN, ago: 3, time: '17:45', note: '整理网点资料，更新7家联系人电话。' },
  {
    by: ZHANG, ago: 5, time: '18:00', isShared: true, photos: 1, likedBy: [SUN], note: '四季生活超市（珠江路店）参加开学季活动，堆头当天卖出12箱。',
    idea: '活动物料请提前三天送到。',
  },
  { by: QIAN, ago: 5, time: '19:00', isShared: true, note: '走访南京、苏州两个区域，听取经销商对配送时间的意见。' },
]

/** What people did in the last days, and what their colleagues say to it. */
export const daily: Seeder = ({ store, past, day, later, samplePhoto }) => {
  const url = samplePhoto('daily')
  // Throws for an id that no employee has, so a wrong author or addressee in the table stops the
  // seeding.
  const nameOf = (id: string) => store.get('emp', id)!.name

  // The oldest first, as they were written.
  for (const { by, ago, time, note, problem = '', idea = '', isShared, photos = 0, likedBy = [], replies = [] } of [...REPORTS].reverse()) {
    const postnId = store.get('emp', by)!.postns[0]!
    const org = store.get('org', store.get('postn', postnId)!.orgId)!
    const id = `DR-${by}-${ago}`
    const created = past(ago, time)
    store.put('dailyReport', {
      id, note, noteTitle: problem, simpleNote: idea, publicFlg: isShared ? 'Y' : 'N', submitDate: day(-ago), platform: 'android',
      address: '', longitude: '', latitude: '', userName: nameOf(by), orgName: org.name, orgId: org.id, postnId, createdBy: by, created,
    })
    for (let number = 1; number <= photos; number++) {
      store.put('image', { id: `IMG-${id}-${number}`, module: 'daily', parentid: id, url, createdBy: by, created })
    }
    // The id joins report and person, which leaves room for one like by each.
    for (const userId of likedBy) store.put('dailyLike', { id: `${id}-${userId}`, noteId: id, userId, created })
    // An addressee makes the entry a "reply" and fills the beReply fields; without one it is a
    // "comment" and they stay empty. replyId holds the author, not the id of another reply. Times
    // grow in steps of 20, so the third entry lies 60 after the report and sorting by time keeps
    // the written order.
    replies.forEach(([author, reply, to], number) =>
      store.put('dailyReply', {
        id: `RP-${id}-${number + 1}`, noteId: id, replyType: to ? 'reply' : 'comment', reply, replyId: author, userName: nameOf(author),
        beReplyId: to ?? '', beReplyName: to ? nameOf(to) : '', createdBy: author, created: later(created, 20 * (number + 1)),
      }),
    )
  }
}
