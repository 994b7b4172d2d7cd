import type { Routes } from '@/app/pages'
import { routes as forecasts } from './forecasts/routes'

export const routes: Routes = { ...forecasts }
