import { screen, type Routes } from '@/app/pages'
import { dealerAddresses } from './addresses'
import { routes as arrival } from './arrival/routes'
import { routes as funds } from './funds/routes'
import { routes as orders } from './orders/routes'
import { routes as plans } from './plans/routes'
import { routes as statements } from './statements/routes'
import { routes as stock } from './stock/routes'

/** What a dealer does with the firm, a folder for each module. */
export const routes: Routes = {
  'html/DMS/purchaseOrder/address.list': screen(() => import('./RowPick.vue'), { kind: dealerAddresses }),
  ...orders,
  ...plans,
  ...arrival,
  ...statements,
  ...funds,
  ...stock,
}
