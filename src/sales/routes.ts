import type { Routes } from '@/app/pages'
import { routes as contracts } from './contracts/routes'
import { routes as credit } from './credit/routes'
import { routes as notices } from './notices/routes'
import { routes as opportunities } from './opportunities/routes'
import { routes as products } from './products/routes'

export const routes: Routes = { ...contracts, ...notices, ...credit, ...opportunities, ...products }
