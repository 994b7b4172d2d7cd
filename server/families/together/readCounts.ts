import type { Call } from '../../call.ts'
import type { Family } from '../../family.ts'
import { newId } from '../../saving.ts'

/** The events of the kind that the request names, on the thing that it names. */
const events = ({ store, body }: Call) =>
  store.list('readEvent').filter((row) => ['OBJECT', 'OBJ_ID', 'DC_TYPE'].every((field) => row[field] === body[field]))

/** Stands in for the outside service that counts readers and likes. */
export const readCounts: Family = (api) => {
  const path = (name: string) => `/admin/pexadc/${name}.php`
  api.post(path('read'), ({ store, user, clock, body }) => {
    const { OBJECT, OBJ_ID, DC_TYPE } = body
    // Reading again counts again, liking doesn't.
    const id = DC_TYPE === 'like' ? `${user.id}-${String(OBJECT)}-${String(OBJ_ID)}` : newId()
    store.put('readEvent', { id, OBJECT, OBJ_ID, DC_TYPE, VISITOR_ID: user.id, created: clock.text() })
  })
  api.post([path('total'), path('gettotal')], (call) => ({ num1: events(call).length }))
  api.post(path('get'), (call) => events(call).filter((row) => row.VISITOR_ID === call.user.id))
}
