import type { Routes } from '@/app/pages'
import { routes as direct } from './direct/routes'
import { routes as forecasts } from './forecasts/routes'
import { routes as offline } from './offline/routes'
import { routes as quick } from './quick/routes'
import { routes as sales } from './sales/routes'

export const routes: Routes = { ...direct, ...forecasts, ...offline, ...quick, ...sales }
