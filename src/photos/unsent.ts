import type { PhotoList } from './photoList.controller'

/** The lists on the screen and the records that they belong to, some of which have several. */
export const openLists = new Map<PhotoList, string | undefined>()

/** Whether photos of the record have not reached the server: it would be submitted without them. */
export function hasUnsent(parentid: string): 'sending' | 'failed' | undefined {
  const lists = [...openLists].flatMap(([list, owner]) => (owner === parentid ? list : []))
  const states = lists.flatMap(({ picList }) => picList.map(({ state }) => state))
  return (['sending', 'failed'] as const).find((state) => states.includes(state))
}
