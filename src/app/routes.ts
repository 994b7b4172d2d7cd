/*
 * Importing this module fills the page table from the route lists of the app's areas.
 */
import { registerPages } from '@/app/pages'
import { routes as toolbar } from '@/components/toolbar/routes'
import { routes as configured } from '@/configured/routes'
import { routes as maps } from '@/maps/routes'
import { routes as outlets } from '@/outlets/routes'
import { routes as photos } from '@/photos/routes'
import { routes as pickers } from '@/pickers/routes'
import { routes as settings } from '@/settings/routes'
import { routes as shell } from '@/shell/routes'
import { routes as visits } from '@/visits/routes'

// The order gives no precedence: a path that occurs twice throws here, during the import, and
// doesn't replace the earlier entry.
for (const routes of [shell, settings, photos, maps, outlets, pickers, toolbar, visits, configured]) registerPages(routes)
