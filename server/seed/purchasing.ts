import type { Seeder } from './world.ts'

/** Further places of a dealer: name, street, latest time of an order for the same day. */
const PLACES = [
  ['江宁分仓', '南京市江宁区将军大道129号', '23:59:59'],
  ['浦口前置仓', '南京市浦口区浦珠北路77号', '无限制'],
] as const

/** Where dealers have their goods delivered, and until when they can order for it. */
export const purchasing: Seeder = ({ store }) => {
  for (const { id, mainAddrId } of store.list('account').filter(({ acctType }) => acctType === 'Dealer')) {
    const main = store.get('acctAddress', mainAddrId)!
    const known = (addressName: string, addr: string, siebelId: string, orderLimitTime: string) => ({
      addressName, addr, detailAddress: `江苏省${addr}`, siebelId, orderLimitTime, priceListId: 'PL-PURCHASE',
    })
    store.put('acctAddress', { ...main, ...known('中心仓', String(main.detailAddress).replace(/^江苏省/, ''), `S-${id}`, '无限制') })
    if (id !== 'DL-01') continue
    PLACES.forEach(([name, addr, limit], at) =>
      store.put('acctAddress', { ...main, id: `${String(mainAddrId)}-${at + 1}`, isDefault: 'N', ...known(name, addr, `S-${id}-${at + 1}`, limit) }))
  }
}
