/*
 * Adds ten customers of type "普通客户" and one further dealer as accounts. Each takes its owner
 * fields from a position, through which the employee and organisation are found, so those three
 * kinds of rows must be stored before. Names of contacts, phones and levels are drawn for the
 * customers, while the dealer's data is fixed.
 */
import type { Seeder } from './world.ts'

/** Buyers outside the shops: name, district, address, and the position that looks after them. */
const CUSTOMERS = [
  ['金陵中学', '鼓楼区', '中山路169号', 'POS-CRM'],
  ['鼓楼医院', '鼓楼区', '中山路321号', 'POS-NJ-11'],
  ['河西商务中心', '建邺区', '庐山路188号', 'POS-CRM'],
  ['江北新区管委会', '浦口区', '浦滨大道1号', 'POS-NJ-21'],
  ['秦淮酒店', '秦淮区', '太平南路400号', 'POS-NJ-12'],
  ['东南大学后勤集团', '玄武区', '四牌楼2号', 'POS-CRM'],
  ['南京地铁', '玄武区', '中山东路319号', 'POS-VRL'],
  ['玄武幼儿园', '玄武区', '成贤街66号', 'POS-VRL'],
  ['紫金物业', '玄武区', '龙蟠路155号', 'POS-VRL'],
  ['钟山宾馆', '玄武区', '中山东路307号', 'POS-NJ-KA'],
] as const

/** Customers of the sales people who don't look after shops, and a dealer whom the supervisor looks after himself. */
export const customers: Seeder = ({ store, between, pick, past }) => {
  // Takes the employee whose first position this is; one who holds it only as a second position
  // isn't found. A position without such an employee makes the seeder throw.
  const owner = (postnId: string) => {
    const postn = store.get('postn', postnId)!
    const emp = store.find('emp', ({ postns }) => postns[0] === postnId)!
    const org = store.get('org', postn.orgId)!
    return {
      postnId, orgId: org.id, orgName: org.name, primaryPostnId: postnId, primaryOrgId: org.id, primaryOrgName: org.name,
      primaryPostnEmpName: emp.name, firstName: emp.name, postn: postn.postnName, empId: emp.id, createdBy: emp.id,
    }
  }
  const place = { country: '中国', province: '江苏省', city: '南京市' }
  // Drawn once and returned under two sets of field names, so both show the same person and phone.
  const contact = () => {
    const name = `${pick([...'王李张刘陈杨'])}${pick(['主任', '经理', '老师'])}`
    const phone = `139${between(10_000_000, 99_999_999)}`
    return { contactName1: name, mobilePhone1: phone, mobilePhone: phone, fstContactName: name, fstContactPhone: phone }
  }

  CUSTOMERS.forEach(([acctName, district, address, postnId], number) => {
    const id = `CU-${String(number + 1).padStart(2, '0')}`
    const created = past(between(20, 400), '10:00')
    // The code comes from the id by putting 100 in place of the dash: CU-01 becomes CU10001.
    store.put('account', {
      ...owner(postnId), ...place, ...contact(), id, acctCode: id.replace('-', '100'), acctName, acctType: '普通客户', acctStatus: 'NORMAL',
      acctLevel: pick(['A', 'B', 'C']), currency: 'CNY', district, address, mainAddrId: `ADDR-${id}`, created, lastUpdated: created,
    })
  })

  const created = past(300, '10:00')
  // Left out of the table because it has another type, coordinates and an audit flag. It is owned
  // through POS-NJ, and its contact is written out instead of drawn.
  store.put('account', {
    ...owner('POS-NJ'), ...place, id: 'DL-04', acctCode: 'D1004', acctName: '南京宁东冷链配送有限公司', acctType: 'Dealer', acctStatus: 'Y', auditFlag: 'Y',
    district: '建邺区', address: '江东中路288号', lng: 118.7352, lat: 32.0061, tempLng: '', tempLat: '', mainAddrId: 'ADDR-DL-04',
    fstContactName: '方志成', fstContactPhone: '13913900404', teamPostnIds: [], created, lastUpdated: created,
  })
}
