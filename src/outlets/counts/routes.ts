import { screen, type Page, type Routes } from '@/app/pages'
import type { AtAccount, OfRecord } from '@/records/collecting'
import type { BatchPlace, BatchTask } from './batch.controller'
import type { ListName } from './lists'
import type { Visited } from './productPick.controller'
import type { StockTask } from './stock.controller'

declare module '@/app/pages' {
  interface Pages {
    'html/visit/add.product.list': undefined
    'html/visit/add.product.list.more': undefined
    'html/dealerVisit/dealer.add.product.list': undefined
    'html/dealerVisit/dealer.add.product.list.more': undefined

    'html/visit/visit.detail.step.depot': AtAccount
    'html/visit/add.depot': AtAccount
    'html/dealerVisit/dealer.detail.step.depot': AtAccount
    'html/dealerVisit/dealer.add.depot': AtAccount
    'html/dot/stock.item': OfRecord
    'html/DMS/dot/stock.item': OfRecord
    'html/kaStore/stock.item': OfRecord
    'html/dot/stock.history': undefined
    'html/DMS/dot/stock.history': undefined

    'html/visit/visit.detail.step.batch': AtAccount
    'html/visit/add.batch': AtAccount
    'html/visit/batch.item': OfRecord
    'html/dealerVisit/dealer.detail.step.batch': AtAccount
    'html/dealerVisit/dealer.add.batch': AtAccount
    'html/dealerVisit/dealer.batch.item': OfRecord
    'html/dot/batch.item': OfRecord
    'html/DMS/dot/batch.item': OfRecord
    'html/kaStore/batch.item': OfRecord

    'html/visit/add.sales': AtAccount
    'html/dot/sales.item': OfRecord
    'html/DMS/dot/sales.item': OfRecord
  }
}

const products = (visited: Visited, several = false): Page => screen(() => import('./productPick.vue'), { visited, several })
const list = (name: ListName, visited: Visited): Page => screen(() => import('./list.vue'), { name, visited })
const stock = (task: StockTask, visited: Visited = 'store'): Page => screen(() => import('./stock.vue'), { task, visited })
const batch = (task: BatchTask, place: BatchPlace): Page => screen(() => import('./batch.vue'), { task, place })
const stockHistory = () => import('./stockHistory.vue')
const sales = () => import('./sales.vue')

export const routes: Routes = {
  'html/visit/add.product.list': products('store'),
  'html/visit/add.product.list.more': products('store', true),
  'html/dealerVisit/dealer.add.product.list': products('dealer'),
  'html/dealerVisit/dealer.add.product.list.more': products('dealer', true),

  'html/visit/visit.detail.step.depot': list('stock', 'store'),
  'html/visit/add.depot': stock('count'),
  'html/dealerVisit/dealer.detail.step.depot': list('stock', 'dealer'),
  'html/dealerVisit/dealer.add.depot': stock('count', 'dealer'),
  'html/dot/stock.item': stock('correct'),
  'html/DMS/dot/stock.item': stock('correct'),
  'html/kaStore/stock.item': stock('correctAsStored'),
  'html/dot/stock.history': stockHistory,
  'html/DMS/dot/stock.history': stockHistory,

  'html/visit/visit.detail.step.batch': list('batches', 'store'),
  'html/visit/add.batch': batch('new', 'visit'),
  'html/visit/batch.item': batch('edit', 'visit'),
  'html/dealerVisit/dealer.detail.step.batch': list('batches', 'dealer'),
  'html/dealerVisit/dealer.add.batch': batch('new', 'dealerVisit'),
  'html/dealerVisit/dealer.batch.item': batch('edit', 'dealerVisit'),
  'html/dot/batch.item': batch('look', 'outlet'),
  'html/DMS/dot/batch.item': batch('look', 'outlet'),
  'html/kaStore/batch.item': batch('edit', 'kaStore'),

  'html/visit/add.sales': () => import('./newSales.vue'),
  'html/dot/sales.item': sales,
  'html/DMS/dot/sales.item': sales,
}
