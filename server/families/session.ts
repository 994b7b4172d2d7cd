import type { Family } from '../family.ts'

/** What a signed-in user asks about himself and the server. */
export const session: Family = (api) => {
  api.get('/mobile/user/getServiceTime', ({ clock }) => clock.now().toISOString())
}
