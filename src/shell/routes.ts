/*
 * Gathers the page tables of the app's areas and registers them as a side effect of being
 * imported. `main.ts` hands the import of this module to `registerLater` and registers the home
 * screen by itself, so none of these areas has to be loaded for the first screen.
 */
import { registerPages } from '@/app/pages'
import { routes as collaboration } from '@/collaboration/routes'
import { routes as configured } from '@/configured/routes'
import { routes as costs } from '@/costs/routes'
import { routes as customers } from '@/customers/routes'
import { routes as dealers } from '@/dealers/routes'
import { routes as lists } from '@/lists/toolbar/routes'
import { routes as maps } from '@/maps/routes'
import { routes as orders } from '@/orders/routes'
import { routes as collected } from '@/outlets/collected/routes'
import { routes as counts } from '@/outlets/counts/routes'
import { routes as ledger } from '@/outlets/ledger/routes'
import { routes as outlets } from '@/outlets/routes'
import { routes as photos } from '@/photos/routes'
import { routes as pickers } from '@/pickers/routes'
import { routes as purchasing } from '@/purchasing/routes'
import { routes as reports } from '@/reports/routes'
import { routes as sales } from '@/sales/routes'
import { routes as settings } from '@/settings/routes'
import { routes as vanSales } from '@/vanSales/routes'
import { routes as visits } from '@/visits/routes'

/** All pages but the home screen, which doesn't wait for this table. */
const AREAS = [
  lists, photos, pickers, visits, costs, outlets, ledger, collected, counts, orders, vanSales, purchasing, customers, dealers, sales,
  reports, collaboration, maps, configured, settings,
]

// Nothing is exported: loading the module is what registers the pages. A new area needs both its
// import and its place in `AREAS`.
for (const routes of AREAS) registerPages(routes)
