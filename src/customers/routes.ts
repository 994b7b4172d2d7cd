import type { Routes } from '@/app/pages'
import { routes as accounts } from './accounts/routes'
import { routes as activities } from './activities/routes'
import { routes as cards } from './cards/routes'
import { routes as contacts } from './contacts/routes'
import { routes as emails } from './emails/routes'
import { routes as followUps } from './followUps/routes'
import { routes as leads } from './leads/routes'

export const routes: Routes = { ...accounts, ...activities, ...cards, ...contacts, ...emails, ...followUps, ...leads }
