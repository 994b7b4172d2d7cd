import type { Seeder } from './world.ts'

/** Who asked for a loan, how much in units of ten thousand yuan, with whom, and how far it has come. */
const APPLICATIONS = [
  ['蒋国平', 'EMP-01', 12, '查询中', ''],
  ['沈玉兰', 'EMP-07', 30, '查询中', '已打分'],
  ['丁小军', 'EMP-02', 8.5, '', '已打分'],
  ['顾正华', 'EMP-02', 50, '查询中', '已打分'],
  ['邵美琴', 'EMP-06', 20, '查询中', ''],
] as const

/** Shopkeepers who want to buy on credit, most with somebody who answers for them. */
export const credit: Seeder = ({ store, past }) => {
  const products = store.list('product')
  APPLICATIONS.forEach(([accntName, createdBy, amount, isApply, isMark], at) => {
    const id = `CREDIT-${at + 1}`
    const { id: prodId, prodName } = products[at]!
    const postnId = store.get('emp', createdBy)!.postns[0]!
    const created = past((APPLICATIONS.length - at) * 4, '10:20')
    const stamps = { createdBy, created, lastUpdated: created }
    const isMarried = at % 2 === 0
    store.put('creditApply', {
      id, accntName, phoneNum: `1385140070${at}`, applyAmount: String(amount), certType: 'IdCard', certNum: `32010219800101001${at}`, prodId, prodName,
      isMarray: isMarried ? 'Y' : 'N', isApply, isMark, applyDt: created.slice(0, 10), postnId, orgId: store.get('postn', postnId)!.orgId, ...stamps,
      ...(isMarried && { spouseName: '周敏', spousePhone: `1385140071${at}`, spouseCertType: 'IdCard', spouseCertNum: `32010219820202002${at}` }),
    })
    if (at === 2) return
    store.put('bondsman', {
      id: `${id}-B1`, headId: id, name: '钱志刚', phone: `1385140072${at}`, relations: isMarried ? 'Relative' : 'Partner', certType: 'IdCard',
      certNum: `32010219750303003${at}`, ...stamps,
    })
  })
}
