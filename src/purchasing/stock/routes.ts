import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/stockSellStorage/seeInventoryDetail': undefined
    'html/stockSellStorage/transactionDetailList': undefined
    'html/stockSellStorage/transactionDetailItem': undefined
    'html/stockSellStorage/salesVolumeUpload': undefined
  }
}

export const routes: Routes = {
  'html/stockSellStorage/seeInventoryList': () => import('./stock.vue'),
  'html/stockSellStorage/seeInventoryDetail': () => import('./storage.vue'),
  'html/stockSellStorage/transactionDetailList': () => import('./transactions.vue'),
  'html/stockSellStorage/transactionDetailItem': () => import('./transaction.vue'),
  'html/stockSellStorage/salesVolumeUpload': () => import('./volume.vue'),
}
