import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages {
    'html/product/productDetail': undefined
    'html/shopCart/shopCart': undefined
    'html/order/shoppingCartList': undefined
    'html/casebase/case.base.item': undefined
  }
}

const cart = () => import('./cart.vue')

export const routes: Routes = {
  'html/product/product': () => import('./catalogue.vue'),
  'html/product/productDetail': () => import('./product.vue'),
  'html/product/person.product': () => import('./personal.vue'),
  'html/product/dmsProduct.list': () => import('./dealer.vue'),
  'html/shopCart/shopCart': cart,
  'html/order/shoppingCartList': cart,
  'html/casebase/caseBase': () => import('./cases/cases.vue'),
  'html/casebase/case.base.item': () => import('./cases/case.vue'),
}
