import { screen, type Routes } from '@/app/pages'
import { dealerAddresses } from './addresses'
import { routes as orders } from './orders/routes'

/** What a dealer does with the firm, a folder for each module. */
export const routes: Routes = {
  'html/DMS/purchaseOrder/address.list': screen(() => import('./AddressPick.vue'), { kind: dealerAddresses }),
  ...orders,
}
