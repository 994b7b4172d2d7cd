import type { Routes } from '@/app/pages'
import { routes as approvals } from './approvals/routes'
import { routes as attendance } from './attendance/routes'
import { routes as daily } from './daily/routes'
import { routes as fans } from './fans/routes'
import { routes as forum } from './forum/routes'
import { routes as knowledge } from './knowledge/routes'
import { routes as notices } from './notices/routes'
import { routes as plans } from './plans/routes'
import { routes as questions } from './questions/routes'
import { routes as service } from './service/routes'
import { routes as tasks } from './tasks/routes'
import { routes as thread } from './thread/routes'

export const routes: Routes = {
  ...approvals,
  ...attendance,
  ...daily,
  ...fans,
  ...forum,
  ...knowledge,
  ...notices,
  ...plans,
  ...questions,
  ...service,
  ...tasks,
  ...thread,
}
