/*
 * Stores the articles below along with the events of colleagues who read or liked them. An
 * article's position makes its id, which the pictures and events then refer to, and its age dates
 * both the article and its events.
 */
import type { Seeder } from './world.ts'

/** Days ago, author, category, its part, title, text. Those with markup were written in the office. */
const ARTICLES = [
  [
    40, 'EMP-11', 'Product', 'Milk', '纯牛奶和高钙奶怎么介绍',
    '<p>顾客问起区别时，三句话说清楚：</p><ul><li><b>纯牛奶</b>：蛋白质3.2克，适合全家。</li><li><b>高钙低脂奶</b>：钙多三成，适合中老年人。</li><li><b>儿童成长奶</b>：添加维生素D，小盒方便带去学校。</li></ul>',
  ],
  [
    33, 'EMP-10', 'Policy', 'Visit', '网点拜访的六个步骤',
    '<ol><li>签到，和店主打招呼</li><li>看陈列和价签</li><li>查库存和日期</li><li>谈订单</li><li>整理货架，拍照</li><li>签退，写日报</li></ol><p>每家网点不少于<b>15分钟</b>。</p>',
  ],
  [
    27, 'EMP-03', 'Sales', 'Display', '大卖场堆头陈列要点',
    '堆头高度不超过1.4米，新品放在视线高度。\n每个堆头只做一个主题，价格牌正反两面都要有。\n周五下午检查一次，周末前补满。',
  ],
  [
    21, 'EMP-02', 'Service', 'Cold', '冰柜温度异常怎么处理',
    '一、先看门是否关严，出风口有没有被挡住。\n二、温度高于8度，把低温奶转到备用冰柜。\n三、在冰柜巡检里登记，并通知维修。',
  ],
  [
    16, 'EMP-10', 'Product', 'Yogurt', '希腊酸奶新品问答',
    '<h3>为什么更稠？</h3><p>经过<b>过滤</b>，三杯牛奶做成一杯酸奶。</p><h3>怎么保存？</h3><p>2至6摄氏度，开盖后当天喝完。</p><table><tr><th>规格</th><th>每箱</th></tr><tr><td>205克</td><td>12杯</td></tr></table>',
  ],
  [12, 'EMP-01', 'Sales', 'Talk', '店主说卖不动时怎么谈', '先问卖不动的是哪一种，再看摆在哪里。\n多数时候换个位置就能动起来。\n可以先少进两箱，约好下周来看结果。'],
  [8, 'EMP-06', 'Sales', 'Display', '小店收银台怎么放小食架', '收银台右手边最好拿。\n一层放两种口味就够，多了反而乱。'],
  [4, 'EMP-02', 'Service', 'Return', '临期产品退换办法', '剩余保质期不足三分之一时登记批次。\n经销商确认后，随下一次送货换回。'],
] as const

/** What colleagues know, told to each other. */
export const knowledge: Seeder = ({ store, past, samplePhoto }) => {
  const url = samplePhoto('knowledge')
  ARTICLES.forEach(([ago, createdBy, type, subType, title, content], at) => {
    const id = `KN-${at + 1}`
    const created = past(ago, '10:20')
    // Text that begins with a tag counts as written on a PC, the rest as sent from the app. The
    // author must be in the emp table, since a missing one would stop the seeding here.
    store.put('knowledge', {
      id, type, subType, title, content, source: content.startsWith('<') ? 'PC' : 'APP', author: store.get('emp', createdBy)!.name, createdBy,
      created,
    })
    // Only articles on display get a picture, and they share one sample.
    if (subType === 'Display') store.put('image', { id: `IMG-${id}`, module: 'knowledge', parentid: id, url, createdBy, created })
    // The longer it is there, the more have read it.
    const readers = store.list('emp').slice(0, 3 + (ago % 9))
    readers.forEach(({ id: VISITOR_ID }, number) => {
      // Read the day after it was written, so an article needs an age of at least 1 to keep this
      // out of the future.
      const event = { OBJECT: 'knowledge', OBJ_ID: id, VISITOR_ID, created: past(ago - 1, '11:00') }
      store.put('readEvent', { ...event, id: `RD-${id}-${VISITOR_ID}`, DC_TYPE: 'read' })
      // The second, fifth and eighth readers also like it, so seven readers give two likes. The id
      // is built from visitor and article, which allows one like for each pair.
      if (number % 3 === 1) store.put('readEvent', { ...event, id: `${VISITOR_ID}-knowledge-${id}`, DC_TYPE: 'like' })
    })
  })
}
