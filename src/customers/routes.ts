import type { Routes } from '@/app/pages'
import { routes as contacts } from './contacts/routes'

export const routes: Routes = { ...contacts }
