import { PEOPLE } from './people.ts'
import type { Seeder } from './world.ts'

/** What the key-account staff forecast of the last week and a half, each day for the third day after it, and today for tomorrow. */
export const forecasts: Seeder = ({ store, between, day, past }) => {
  const goods = store.list('product').filter(({ descLogisBill }) => descLogisBill === '常温').slice(0, 12)
  for (const { id: createdBy, name: submitter, postns } of PEOPLE.filter(({ menu }) => menu === 'ka')) {
    const postnId = postns[0]!
    const orgId = store.get('postn', postnId)!.orgId
    for (let ago = 10; ago >= 0; ago--) {
      const from = between(0, 4)
      for (const { id: prodId, prodCode, prodName, abbreviation, transfer } of goods.slice(from, from + between(4, 8))) {
        const created = past(ago, '09:20')
        const deliveryDate = day(ago ? 3 - ago : 1)
        store.put('forecast', {
          id: `FC-${createdBy}-${ago}-${String(prodCode)}`, prodId, prodCode, prodName, abbreviation, submitter, postnId, orgId, createdBy,
          created, lastUpdated: created, forecastDate: day(-ago), deliveryDate, forecastNum: between(1, 12) * Number(transfer) + between(0, 3),
          // Of tomorrow's goods the first are on their way already.
          forecastStatus: ago || prodId === goods[4]!.id ? 'Generated' : 'New',
        })
      }
    }
  }
}
