/*
 * Derives dependent records from the stored accounts: a contact and an address for each, and for
 * dealers also warehouses, sales regions and choice lists. Accounts have to be there first, and
 * purchasing later builds on the addresses made here. In bulk mode 5,000 employees are added at
 * the end.
 */
import type { Seeder } from './world.ts'

const POSITIONS = ['店长', '采购', '老板', '收货员']
const BRANDS = ['青竹', '云岭', '晨曦', '北原', '蓝湾']

/** What belongs to accounts and people: contacts, addresses, vans, sales regions. */
export const relations: Seeder = ({ store, between, pick, past, bulk }) => {
  // Of the many outlets of a benchmark the first are enough.
  const accounts = store.list('account').filter(({ acctType }, number) => number < 500 || acctType !== 'Store')

  accounts.forEach((account, number) => {
    const { id: acctId, acctName, postnId, orgId, fstContactName, fstContactPhone, createdBy, acctType } = account
    // Contact and address share this part, including the single date drawn for both.
    const owner = { acctId, acctName, postnId, orgId, createdBy, created: past(between(10, 300), '09:30') }
    // Some outlets have no contact yet.
    if (acctType !== 'Store' || number % 8 !== 7) {
      // Stores at index 7, 15, 23 and so on are left out; accounts of other types always get a
      // contact.
      store.put('contact', {
        id: `CT-${acctId}`, ...owner, contactsName: fstContactName, mobilePhone: fstContactPhone, position: pick(POSITIONS), isEffective: 'Y',
      })
    }
    // Purchasing finds the address by this id and expects the province at the start of
    // detailAddress.
    store.put('acctAddress', {
      id: `ADDR-${acctId}`, ...owner, detailAddress: `${account.province}${account.city}${account.district}${account.address}`,
      consignee: fstContactName, mobilePhone: fstContactPhone, addrType: acctType === '普通客户' ? '收货地址' : 'Ship', isDefault: 'Y', isEffective: 'Y',
    })
  })

  for (const { id: acctId, acctName, postnId, orgId, city } of accounts.filter((row) => row.acctType === 'Dealer')) {
    const own = { acctId, acctName, postnId, orgId, status: 'In Use', created: past(200, '09:00') }
    // The first two characters of the city name the warehouse: 南京市 gives 南京中心仓.
    store.put('carInfo', { id: `WH-${acctId}`, ...own, inventoryType: 'Dealer Fixed Werehouse', carNumber: '', warehouseName: `${String(city).slice(0, 2)}中心仓` })
    for (const number of [1, 2]) {
      const carNumber = `苏A·${between(10_000, 99_999)}`
      store.put('carInfo', { id: `CAR-${acctId}-${number}`, ...own, inventoryType: 'Dealer Car Werehouse', carNumber, warehouseName: `${number}号车销仓` })
    }
    store.put('saleRegion', { id: `SR-${acctId}-1`, acctId, regionName: `${city}城区`, isDefault: 'Y' })
    store.put('saleRegion', { id: `SR-${acctId}-2`, acctId, regionName: `${city}周边`, isDefault: 'N' })
    // Index 0 counts as false, so the first brand is the default.
    BRANDS.forEach((name, number) =>
      store.put('acctLov', { id: `AL-${acctId}-${number}`, acctId, lovType: 'ACCT_STORE_CONT_BRANDS', name, isDefault: number ? 'N' : 'Y' }))
    for (const name of ['乳制品', '饮料']) {
      // These ids end in the name and those of the brands in a number, so the two lists cannot
      // collide.
      store.put('acctLov', { id: `AL-${acctId}-${name}`, acctId, lovType: 'ACCT_STORE_BUS_CATE', name, isDefault: name === '饮料' ? 'N' : 'Y' })
    }
  }

  if (!bulk) return
  const people = store.list('emp')
  for (let number = 0; number < 5000; number++) {
    const letter = String.fromCharCode(65 + (number % 26))
    // Every copy keeps the remaining fields of the first employee. Letters repeat after 26, but
    // the number keeps ids and logins distinct: 0 gives ABULK0 and 26 gives ABULK26.
    store.put('emp', { ...people[0]!, id: `EMP-B${number}`, login: `${letter}BULK${number}`, enu: `${letter}B`, name: `员工${letter}${number}` })
  }
}
