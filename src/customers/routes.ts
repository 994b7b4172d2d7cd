import type { Routes } from '@/app/pages'
import { routes as cards } from './cards/routes'
import { routes as contacts } from './contacts/routes'
import { routes as followUps } from './followUps/routes'

export const routes: Routes = { ...cards, ...contacts, ...followUps }
