import type { Seeder } from './world.ts'

const STAGES = ['Contact', 'Contact', 'Contact', 'Demand', 'Demand', 'Proposal', 'Proposal', 'Negotiation', 'Won']
const BUYERS = ['金陵中学', '鼓楼医院', '河西商务中心', '江北新区管委会', '秦淮酒店', '东南大学后勤集团', '南京地铁', '玄武幼儿园', '紫金物业', '钟山宾馆']
const PLANS = ['学生奶采购', '员工早餐奶项目', '自动售货机合作', '会议用奶年度框架', '酸奶专柜入场']

export const opportunities: Seeder = ({ store, between, pick, day }) => {
  const sellers = store.list('postn').filter((postn) => postn.postnType === 'YWY')
  for (let number = 1; number <= 120; number++) {
    const seller = sellers[number % sellers.length]!
    const accnt = BUYERS[number % BUYERS.length]!
    const stage = pick(STAGES)
    store.put('opty', {
      id: `OP-${String(number).padStart(3, '0')}`, optyName: `${accnt}${pick(PLANS)}`, accnt, stage, status: 'New',
      amount: String(between(3, 90) * 10_000), rate: stage === 'Won' ? '100' : String(between(1, 9) * 10), startDt: day(between(5, 120)),
      postnId: seller.id, orgId: seller.orgId, created: day(-between(0, 90), '11:00'),
    })
  }
}
