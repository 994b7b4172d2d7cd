import type { Routes } from '@/app/pages'
import { routes as contracts } from './contracts/routes'
import { routes as credit } from './credit/routes'
import { routes as notices } from './notices/routes'
import { routes as opportunities } from './opportunities/routes'
import { routes as products } from './products/routes'
import { routes as quotations } from './quotations/routes'

export const routes: Routes = { ...contracts, ...notices, ...credit, ...opportunities, ...products, ...quotations }
