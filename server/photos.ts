import type { Store } from './store.ts'

/** Whether photos hang on the record; records show it as `imageFlag` or `imgFlag`. */
export const hasPhotos = (store: Store, parentid: string): boolean =>
  store.list('image').some((row) => row.parentid === parentid)
