/*
 * Writes full addresses to located accounts, proposes new positions for two of them and scatters
 * 90 map places around the outlets. The addresses come first, because the proposals build on them.
 * Accounts and people must be seeded before.
 */
import { proposePlace } from '../places.ts'
import type { Seeder } from './world.ts'

const SHOPS = ['便民超市', '烟酒副食', '鲜奶吧', '水果店', '小卖部', '生鲜店']
const RESTAURANTS = ['早餐铺', '面馆', '小吃店', '饺子馆']
const NAMES = ['小红', '老街坊', '邻里', '幸福', '东升', '天天', '乐购', '和平', '吉祥', '友谊']

/** Addresses of the accounts that have been located, and a few positions that wait for approval. */
export const places: Seeder = ({ store, past, pick, between, random, person }) => {
  for (const { id, lng, lat, province, city, district, address } of store.list('account')) {
    // Accounts without coordinates stay without this address.
    if (lng && lat) store.update('account', id, { locateAddr: [province, city, district, address].join('') })
  }
  for (const login of ['ZHANGWEI', 'WANGFANG']) {
    const { id, name, postns: [postnId = ''] } = person(login)
    // Takes the fourth store from the end that this position looks after; the pattern fits both
    // `Store` and `KAStore`. Each of the two people needs at least four located ones.
    const moved = store.list('account').filter((row) => row.lng && row.postnId === postnId && /Store$/.test(String(row.acctType))).at(-4)!
    const place = { lng: Number(moved.lng) + 0.0021, lat: Number(moved.lat) - 0.0014, locateAddr: `${String(moved.locateAddr)}东侧` }
    proposePlace(store, moved, place, { id: `FL-${moved.id}-PLACE`, at: past(1, '11:10'), by: { id, name, postnId } })
  }

  // Each on the street of an outlet, a few steps away.
  const outlets = store.list('account').filter(({ acctType, lng }) => acctType === 'Store' && lng)
  for (let number = 1; number <= 90; number++) {
    const { lng, lat, province, city, district, address } = outlets[number % outlets.length]!
    // Cuts off the house number at the end, so that a new one can be added below.
    const street = String(address).replace(/\d+号$/, '')
    const shop = pick([...SHOPS, ...RESTAURANTS])
    // Places lie within 0.002 degrees of longitude and 0.0015 of latitude from their outlet,
    // rounded to six decimals.
    store.put('mapPlace', {
      id: `MP-${number}`, acctCode: `P${1000 + number}`, acctName: pick(NAMES) + shop, tag: RESTAURANTS.includes(shop) ? '餐馆' : '商店', province,
      city, district, address: `${street}${between(1, 320)}号`,
      lng: Number((Number(lng) + (random() - 0.5) * 0.004).toFixed(6)), lat: Number((Number(lat) + (random() - 0.5) * 0.003).toFixed(6)),
    })
  }
}
