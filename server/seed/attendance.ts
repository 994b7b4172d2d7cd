/*
 * Tells which employees have a given module in their menu, and gives those with attendance a
 * morning sign-in for each past working day. Positions and organisations must exist first, as they
 * supply the office's coordinates.
 */
import type { Employee } from '../scope.ts'
import type { Store } from '../store.ts'
import { menuOf } from './menus.ts'
import type { Seeder } from './world.ts'

/** Those whose menu has the module. */
export const usersOf = (store: Store, code: string): Employee[] => store.list('emp').filter(({ menu }) => menuOf(menu).some((item) => item.code === code))

const DAYS = 14
const AWAY = ['外出拜访客户，未到办公室', '送货途中，稍后到岗']

/** Who came to work in the last two weeks, and when. Today is still to be signed. */
export const checkIns: Seeder = ({ store, between, pick, day, past }) => {
  const people = usersOf(store, 'attendance')
  for (let ago = DAYS; ago > 0; ago--) {
    // Sunday is 0 and Saturday 6, so both leave no remainder. With a time the string is read as
    // local, which keeps the weekday from shifting.
    const isOff = new Date(`${day(-ago)}T12:00`).getDay() % 6 === 0
    for (const { id: userId, name: userName, postns: [postnId] } of isOff ? [] : people) {
      const { orgId } = store.get('postn', postnId)!
      const { orgLng, orgLat } = store.get('org', orgId)!
      const created = past(ago, `08:${between(10, 59)}`)
      const isAway = between(1, 8) === 1
      // Whoever is away signs 0.05 degrees east of the office, to agree with Outrange.
      store.put('attendance', {
        id: `SIGN-${userId}-${ago}`, userId, userName, createdBy: userId, postnId, orgId, type: 'sign', status: isAway ? 'Outrange' : 'Inrange',
        startTime: '', endTime: '',
        comments: isAway ? pick(AWAY) : '', signDate: created.slice(0, 16), address: '', longitude: Number(orgLng) + (isAway ? 0.05 : 0),
        latitude: orgLat, created, lastUpdated: created,
      })
    }
  }
}
