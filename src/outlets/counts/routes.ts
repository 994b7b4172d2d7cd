import { screen, type Page, type Routes } from '@/app/pages'
import type { Visited } from './productPick.controller'

declare module '@/app/pages' {
  interface Pages {
    'html/visit/add.product.list': undefined
    'html/visit/add.product.list.more': undefined
    'html/dealerVisit/dealer.add.product.list': undefined
    'html/dealerVisit/dealer.add.product.list.more': undefined
  }
}

const products = (visited: Visited, several = false): Page => screen(() => import('./productPick.vue'), { visited, several })

export const routes: Routes = {
  'html/visit/add.product.list': products('store'),
  'html/visit/add.product.list.more': products('store', true),
  'html/dealerVisit/dealer.add.product.list': products('dealer'),
  'html/dealerVisit/dealer.add.product.list.more': products('dealer', true),
}
