/*
 * Works in two independent halves. The first completes the "Dealer" and "KA" accounts already
 * stored and gives the dealers monthly targets. The second creates three dealers of type "DEALER1"
 * with contacts, addresses, billing data, stores, a sales region and a price list. Its rows are
 * tied together by ids derived from the dealer's id, and all belong to the employee who has
 * POS-VRL as first position.
 */
import type { Row } from '../store.ts'
import type { Seeder, World } from './world.ts'

/**
 * One for each of the three months below, by the same index; going further back needs more entries
 * here.
 */
const BRANDS = ['常温奶', '低温奶', '酸奶']

/** What the firm's people look up at its dealers and KA customers. */
function firm({ store, day, past, between }: World): void {
  for (const account of store.list('account').filter(({ acctType }) => acctType === 'Dealer' || acctType === 'KA')) {
    const { id, acctType } = account
    const isKa = acctType === 'KA'
    // May be absent; then the spread below adds nothing and the account keeps its price list
    // fields as they were.
    const list = store.get('priceList', `PL-${id}`)
    store.update('account', id, {
      accessType: isKa ? 'directly' : 'Dealstone', terminalType: isKa ? 'KA' : 'CS', dealer1Grade: isKa ? 'A' : 'B',
      secContactName: '陈会计', secContactPhone: `139${between(10_000_000, 99_999_999)}`,
      ...(list && { priceListId: list.id, priceListName: list.priceListName }), ...(isKa && { xattr7: account.acctName }),
    })
    // Targets are for dealers only.
    if (isKa) continue
    for (let ago = 0; ago < 3; ago++) {
      // Starts from the 15th because that day exists in every month. Going back one month from 31
      // March would ask for 31 February and land in March again. The text has a time but no zone,
      // so it is read as local time, like the getters below.
      const month = new Date(`${day(0).slice(0, 7)}-15T00:00:00`)
      month.setMonth(month.getMonth() - ago)
      const period = `${month.getFullYear()}-${String(month.getMonth() + 1).padStart(2, '0')}`
      const brand = BRANDS[ago]!
      const [sales, stores] = [between(300, 900), between(20, 60)]
      // The target is the upper bound, so no more than 100% is reached: 450 of 600 gives "75%".
      // The smallest targets, 300 and 20, still lie above the lower bounds of 200 and 10.
      const [sold, reached] = [between(200, sales), between(10, stores)]
      // Shared by both targets of the month; the ending S or N keeps their ids apart.
      const own = { acctId: id, period, brand, lastUpdated: past(1, '18:30') }
      store.put('target', {
        id: `TG-${id}-${period}-S`, ...own, targetType: '销量目标', saleTargetNumber: sales, saleAchievement: sold,
        reachProportion: `${Math.round((sold / sales) * 100)}%`,
      })
      store.put('target', {
        id: `TG-${id}-${period}-N`, ...own, targetType: '网点目标', storeTargetNumber: stores, storeAchievement: reached,
        reachProportion: `${Math.round((reached / stores) * 100)}%`,
      })
    }
  }
}

/** Dealers of the tenant edition: name, short name, district, town, street, head, status, names of their stores. */
const DEALERS = [
  ['南京玄武乳品经营部', '玄武乳品', '玄武区', '锁金村', '锁金三村12号', '周德明', 'Prospect', ['锁金村店', '珠江路店']],
  ['南京秦淮鲜奶配送中心', '秦淮鲜奶', '秦淮区', '夫子庙', '瞻园路35号', '胡玉梅', 'NORMAL', ['夫子庙店', '瑞金路店', '长乐路店']],
  ['南京江北优选食品商行', '江北优选', '浦口区', '江浦', '文德路88号', '徐国华', 'NORMAL', ['文德路店']],
] as const

/** With all that is recorded of them and their stores. */
function tenant({ store, day, past, between }: World): void {
  // Both lookups take a match for granted, so this position, its organisation and an employee who
  // holds it first have to be stored already.
  const emp = store.find('emp', ({ postns }) => postns[0] === 'POS-VRL')!
  const org = store.get('org', store.get('postn', 'POS-VRL')!.orgId)!
  const created = past(120, '10:00')
  const owner = { postnId: 'POS-VRL', orgId: org.id, orgName: org.name, empId: emp.id, firstName: emp.name, createdBy: emp.id, created, lastUpdated: created }

  DEALERS.forEach(([acctName, simName, district, town, street, head, acctStatus, stores], at) => {
    const id = `TD-${at + 1}`
    const phone = `137${between(10_000_000, 99_999_999)}`
    const place = { country: '中国', province: '江苏省', city: '南京市', district }
    // The stored row is kept, since the stores below copy some of its values. The code is the id
    // with 100 for the dash: TD-1 becomes TD1001.
    const dealer: Row = store.put('account', {
      ...owner, ...place, id, acctCode: id.replace('-', '100'), acctName, simName, acctType: 'DEALER1', acctStatus, region: 'East', town, address: street,
      acctAgencyName: head, xAttr57: '3201021980****0017', mobilePhone1: phone, mobilePhone: phone, fax: '025-83110088', xAttr61: day(-400 + at * 60),
      xAttr50: '江苏省总经销', xAttr55: '20000', xAttr69: 'A', xAttr70: 'City', xAttr68: 'N', currency: 'CNY',
      contactId: `CT-${id}`, contactName: head, mainAddrId: `ADDR-${id}`,
    })
    // Has the id that the dealer names as contactId, as the address below has the one in
    // mainAddrId; change them together.
    store.put('contact', { ...owner, id: `CT-${id}`, acctId: id, acctName, contactsName: head, position: '老板', mobilePhone: phone, isEffective: 'Y' })
    store.put('contact', { ...owner, id: `CT-${id}-2`, acctId: id, acctName, contactsName: '吴会计', position: '财务', mobilePhone: '13700137002', isEffective: 'Y' })
    store.put('acctAddress', {
      ...owner, ...place, id: `ADDR-${id}`, acctId: id, acctName, town, addr: street, detailAddress: `江苏省南京市${district}${street}`, addrType: '注册地址',
      consignee: head, mobilePhone: phone, isDefault: 'Y', isEffective: 'Y',
    })
    store.put('billTitle', { ...owner, id: `BT-${id}`, accntId: id, invoiceTitle: acctName })
    // The prospective one has not deposited anything yet.
    if (acctStatus === 'NORMAL') {
      // The three amounts must agree: 20,000 payable less 15,000 paid leaves 5,000.
      store.put('deposit', { ...owner, id: `DP-${id}`, accntId: id, type: 'Deposit Account', payableAmount: 20_000, paidAmount: 15_000, unpaidAmount: 5000 })
      store.put('agreement', { ...owner, id: `AG-${id}`, accntId: id, acctName, acctAgencyName: head, agrNumber: `HT${day(-300).slice(0, 4)}000${at + 1}` })
    }
    stores.forEach((name, number) => {
      const storeId = `${id}-S${number + 1}`
      // The first store is still an "Application", the later ones are "NORMAL". Areas grow by 25,
      // so three stores have 40, 65 and 90. Fields ending in _bak repeat the dealer's values,
      // while xAttr50 without the ending is the store's own.
      store.put('account', {
        ...owner, ...place, id: storeId, acctCode: storeId, acctName: `${simName}${name}`, acctType: 'STORE', acctStatus: number ? 'NORMAL' : 'Application',
        acctParentId: id, acctParentName: acctName, xAttr50_bak: dealer.xAttr50, xAttr61_bak: dealer.xAttr61, mobile_bak: phone, fax_bak: dealer.fax,
        area: String(40 + number * 25), mobilePhone1: phone, address: `${name.replace('店', '')}${between(1, 200)}号`, xAttr50: 'Street',
      })
      store.put('acctLov', { id: `AL-${storeId}-1`, acctId: storeId, lovType: 'ACCT_STORE_CONT_BRANDS', name: '青竹', isDefault: 'Y' })
      store.put('acctLov', { id: `AL-${storeId}-2`, acctId: storeId, lovType: 'ACCT_STORE_BUS_CATE', name: '乳制品', isDefault: 'Y' })
      // Only the first store, the one still applying, goes on to a design and an inspection. This
      // leaves the callback for one store, not the dealer's loop.
      if (number) return
      const own = { ...owner, acctId: storeId }
      store.put('storeDesign', { ...own, id: `SD-${storeId}`, designLocationType: 'Street', designAddr: `${town}临街一层`, fitmentProp: 'New', preOpeningDate: day(-90) })
      store.put('storeInspection', { ...own, id: `SI-${storeId}`, inspectResult: 'Improve', inspectDesption: '冷柜温度偏高，需调整。' })
    })
    store.put('saleRegion', { id: `SR-${id}`, acctId: id, regionName: `南京市${district}`, isDefault: 'Y' })
    // Copies the head of PL-DL-01 and then overrides its ids and owner, which must therefore come
    // after the spread.
    store.put('priceList', { ...store.get('priceList', 'PL-DL-01')!, id: `PL-${id}`, priceListId: `PL-${id}`, accntId: id })
  })
}

/**
 * Neither half picks up the other's accounts: firm looks for "Dealer" and "KA", while tenant
 * writes "DEALER1" and "STORE", and the comparison is exact.
 */
export const dealers: Seeder = (world) => {
  firm(world)
  tenant(world)
}
