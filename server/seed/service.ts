/*
 * Fills the store with service requests, follow-ups and repair or acceptance records for two
 * employees. Each employee's first position gives the organisation and the customers, and the
 * helper `of` copies these onto the records. Employees, positions, organisations, accounts and
 * agreements must therefore be in the store before this seeder runs.
 */
import type { Row } from '../store.ts'
import type { Seeder } from './world.ts'

/** What customers ask for: summary, kind, remarks. */
const REQUESTS = [
  ['早餐奶配送晚到半小时', 'Delivery', '学校反映连续两天七点半才到货，请协调冷链车次。'],
  ['酸奶涨包三箱', 'Quality', '批次已拍照，客户要求换货。'],
  ['冰柜温度偏高', 'Equipment', '显示9度，低温奶已先撤回仓库。'],
  ['临期产品退换', 'Return', '剩余保质期不足三分之一，共5箱。'],
  ['开票信息变更', 'Consult', '客户更名，需要重开上月发票。'],
  ['咨询学生奶补贴政策', 'Consult', '希望收到书面说明。'],
  ['自动售货机不出货', 'Equipment', '二号机扫码后无反应。'],
  ['纸箱破损', 'Delivery', '卸货时发现两箱受潮。'],
] as const
/**
 * Has eight entries like `REQUESTS`, and both are indexed by the same number, so each text keeps
 * one status: the fridge complaint at index 2 is in `Process` in all three rounds.
 */
const STATUSES = ['New', 'New', 'Process', 'Process', 'Closed', 'Closed', 'Cancelled', 'New']

/** Service requests, repairs and deliveries of those who look after large customers. */
export const service: Seeder = ({ store, pick, past, person }) => {
  for (const login of ['LINHUI', 'ZHAOLEI']) {
    const { id: createdBy, postns: [postnId] } = person(login)
    const postn = store.get('postn', postnId)!
    const { orgId } = postn
    const orgName = store.get('org', orgId)!.name
    const customers = store.list('account').filter((row) => row.acctType === '普通客户' && row.postnId === postnId)
    const of = ({ id: acctId, acctName }: Row) => ({ acctId, accntId: acctId, acctName, postnId, orgId, orgName, createdBy })

    for (let number = 0; number < 3 * REQUESTS.length; number++) {
      // Customers take turns. With no customer the index is NaN, and the destructuring below
      // throws.
      const customer = customers[number % customers.length]!
      const { province, city, district, address: street } = customer
      const [abstracts, type, comments] = REQUESTS[number % REQUESTS.length]!
      const id = `SV-${createdBy}-${String(number + 1).padStart(2, '0')}`
      // Falls from 24 days ago to 1, so a higher number in the id means a newer request.
      const created = past(3 * REQUESTS.length - number, '14:10')
      const status = STATUSES[number % STATUSES.length]!
      store.put('service', {
        id, abstracts, type, comments, status, ...of(customer), priorityLevel: pick(['高', '中', '中', '低']), severityLevel: pick(['高', '中', '中', '低']),
        posName: postn.postnName, country: '中国', province, city, district, street, created,
      })
      if (status === 'New') continue
      store.put('flowUp', {
        id: `FU-${id}`, type: 'service', serviceId: id, description: '已电话联系客户，约定明天上门处理。', dt: created.slice(0, 16), isWarm: 'N',
        postnId, orgId, createdBy, created,
      })
    }

    const contracts = store.list('agreement').filter((row) => row.agrNumber)
    // Each customer comes up three times: an open repair, a finished one, then an acceptance.
    // Acceptances fall on indexes 2, 5, 8 and so on, and a numbered contract must exist at each of
    // these.
    customers.flatMap((customer) => [customer, customer, customer]).forEach((customer, number) => {
      const isRepair = number % 3 < 2
      store.put('serviceReg', {
        id: `SR-${createdBy}-${number + 1}`, ...of(customer), created: past(12 - number, '10:30'),
        ...(isRepair
          ? {
            moduleType: 'ServiceAccept', type: pick(['冰柜维修', '自动售货机维修', '展示架更换', '冷链检测']), isSupplement: pick(['Y', 'N']),
            status: number % 3 ? '已完成' : '未完成',
          }
          : { moduleType: 'Acceptance', contractCode: contracts[number]!.agrNumber }),
      })
    })
  }
}
