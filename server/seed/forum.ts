/*
 * Turns the written posts below into forum rows: the post itself, its permitted readers, its
 * pictures and its replies, all tied together by the post's id. People are named by login in the
 * texts and become employee ids on the way. A post may also point to a record its author created,
 * which is looked up in the store, so those records have to be seeded earlier.
 */
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** What a post may be about, and how that is stored. */
const KINDS = { opty: 'opty', order: 'order', service: 'service', agreement_chn: 'agreement', agreement_intel: 'agreement' } as const

/** Which of the author's records the words fit. */
const SUITS: Partial<Record<keyof typeof KINDS, (row: Row) => boolean>> = {
  // The post with this subject speaks of a school, so the customer's name must contain the
  // character for learning.
  opty: ({ accnt }) => String(accnt).includes('学'),
  // Both kinds of agreement lie in one store, so the category has to tell them apart.
  agreement_chn: ({ agrCategory }) => agrCategory === 'DomesticAgr',
}

/**
 * One discussion as written by hand; logins stand for people until the seeder looks them up.
 */
interface Post {
  /** Days ago. */
  ago: number
  by: string
  title: string
  note: string
  /** Who may read it; everybody where nobody is named. */
  viewers?: string[]
  /**
   * A key of KINDS, stored as modelType; the store to search is the value behind it.
   */
  about?: keyof typeof KINDS
  pictures?: number
  /**
   * In the order they were given, which also sets their times.
   */
  replies: [by: string, text: string][]
}

/**
 * A post's position makes its id, so one added in the middle renumbers those after it.
 */
const POSTS: Post[] = [
  {
    ago: 26, by: 'QIANJUN', title: '冰柜陈列评比开始了', pictures: 2,
    note: '<p>本月各组各选<b>三家</b>网点参评，看三点：</p><ul><li>新品在视线高度</li><li>价签齐全</li><li>冰柜干净</li></ul>',
    replies: [['LIMING', '城区组报名福满超市等三家。'], ['WUMIN', '苏州这边周五前报上来。'], ['ZHANGWEI', '照片从哪个角度拍？'], ['QIANJUN', '正面一张，打开门一张。']],
  },
  {
    ago: 19, by: 'ZHANGWEI', title: '希腊酸奶试吃怎么安排效果好',
    note: '上周六在两家店做了试吃，下午四点以后人最多，一小时卖掉十一杯。\n大家那边都是什么时间做的？',
    replies: [['SUNLI', '我这边早上九点，买菜的阿姨多。'], ['ZHENGHAO', '苏州放学时间最好，配小勺。'], ['LIMING', '两位把时间和销量记一下，月会上讲讲。']],
  },
  {
    ago: 12, by: 'LINHUI', title: '学校的早餐奶，配送谁来做', about: 'opty', viewers: ['LIMING', 'QIANJUN', 'ZHANGWEI'],
    note: '校方要求七点前送到食堂。现有冷链车六点半才出城，差半小时。',
    replies: [['LIMING', '可以让城区经销商前一晚入库。'], ['LINHUI', '好，我和校方确认冷藏柜能不能过夜。']],
  },
  {
    ago: 9, by: 'ZHANGWEI', title: '这张单客户要分两次送', about: 'order', viewers: ['LIMING'],
    note: '店里冰柜放不下，先送一半，另一半周四到。仓库那边这样操作行吗？',
    replies: [['LIMING', '行，备注里写清楚两次的箱数。']],
  },
  {
    ago: 7, by: 'LINHUI', title: '合同付款条件客户想改', about: 'agreement_chn', viewers: ['QIANJUN', 'FENGYAN'],
    note: '客户希望首付从三成降到两成，余款按月结。',
    replies: [['QIANJUN', '两成可以谈，账期不能超过三十天。']],
  },
  {
    ago: 5, by: 'LINHUI', title: '连续两天配送晚到', about: 'service', viewers: ['LIMING', 'ZHAOLEI'],
    note: '学校已经第二次打电话来，需要给一个答复时间。', replies: [['ZHAOLEI', '车次改到六点，明天开始执行。']],
  },
  { ago: 3, by: 'SUNLI', title: '秦淮这边雨天送货注意', note: '长乐路在修，货车从中华路绕。', replies: [['ZHANGWEI', '收到，谢谢提醒。']] },
  {
    ago: 1, by: 'LIMING', title: '下周城区拜访路线调整', viewers: ['ZHANGWEI', 'SUNLI', 'ZHOUQIANG'],
    note: '周三大家一起去江北支援，原来周三的网点挪到周五。有困难今天说。', replies: [['ZHANGWEI', '周五有一家约好了盘点，我上午先去。']],
  },
]

/** What colleagues discuss, of the records of their work and of anything else. */
export const forum: Seeder = ({ store, past, later, person, samplePhoto }) => {
  const idOf = (login: string) => person(login).id
  const url = samplePhoto('forum')
  POSTS.forEach(({ ago, by, title: noteTitle, note, viewers = [], about, pictures = 0, replies }, at) => {
    const id = `FP-${at + 1}`
    const createdBy = idOf(by)
    const created = past(ago, '09:40')
    // A kind without a test in SUITS accepts any record of the author. Where nothing fits, the
    // post is stored without modelId and modelType.
    const record = about && store.find(KINDS[about], (row) => row.createdBy === createdBy && (SUITS[about]?.(row) ?? true))
    // An empty viewers list makes the post public. Positions 0, 3 and 6 come from an iPhone, the
    // others from Android.
    store.put('forumPost', {
      id, noteTitle, note, publicFlg: viewers.length ? 'N' : 'Y', platform: at % 3 ? 'Android' : 'iPhone', createdBy, created,
      ...(record && { modelId: record.id, modelType: about }),
    })
    // Only the named viewers become members; the author gets no row of his own here.
    for (const empId of viewers.map(idOf)) store.put('forumMember', { id: `${id}-${empId}`, noteId: id, empId, createdBy })
    for (let number = 1; number <= pictures; number++) {
      store.put('image', { id: `IMG-${id}-${number}`, module: 'forum', parentid: id, url, createdBy, created })
    }
    replies.forEach(([author, reply], number) => {
      // Replies follow in steps of 25: the first at 25 after the post, the fourth at 100, so
      // sorting by time keeps the talk in order.
      store.put('forumReply', { id: `${id}-R${number + 1}`, noteId: id, reply, replyType: 'text', createdBy: idOf(author), created: later(created, 25 * (number + 1)) })
    })
  })
}
