import type { Routes } from '@/app/pages'
import { routes as products } from './products/routes'

export const routes: Routes = { ...products }
