import type { Call } from './call.ts'
import type { Store } from './store.ts'

/** Whether photos hang on the record; records show it as `imageFlag` or `imgFlag`. */
export const hasPhotos = (store: Store, parentid: string): boolean =>
  store.list('image').some((row) => row.parentid === parentid)

/** The photos of a record, as records show them themselves. */
export const photosOf = (module: string, parentid: string, call: Call) =>
  call.store
    .list('image')
    .filter((row) => row.parentid === parentid && row.module === module)
    .map(({ id, url }) => ({ id, bigurl: addressOf(url, call) }))

export const addressOf = (name: unknown, { request }: Call) => `http://${request.headers.host}/action/storage/${String(name)}`
