import { screen, type Page, type Routes } from '@/app/pages'
import type { ListName } from './lists'

declare module '@/app/pages' {
  interface Pages {
    'html/dot/dot.item.main': undefined
    'html/DMS/dot/dot.item.main': undefined
    'html/kaStore/kaStore.item.main': undefined
    'html/dotOffLine/dot.item.main': undefined
    'html/kaStoreOffLine/kaStore.item.main': undefined
  }
}

const list = (name: ListName): Page => screen(() => import('./dot.vue'), { name })
const record = () => import('./dot.item.vue')

export const routes: Routes = {
  'html/dot/dot': list('sales'),
  'html/dot/dot.baidu': list('nearby'),
  'html/DMS/dot/dot': list('dealer'),
  'html/kaStore/kaStore': list('ka'),
  'html/dotOffLine/dot': list('storedOutlets'),
  'html/kaStoreOffLine/kaStore': list('storedKaStores'),

  'html/dot/dot.item.main': record,
  'html/DMS/dot/dot.item.main': record,
  'html/kaStore/kaStore.item.main': record,
  'html/dotOffLine/dot.item.main': record,
  'html/kaStoreOffLine/kaStore.item.main': record,
}
