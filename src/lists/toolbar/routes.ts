import { screen, type Page, type Routes } from '@/app/pages'
import type { ChoiceName } from './filterPage'

const page = (name: ChoiceName | 'org.filter'): Page => screen(() => import('./FilterPage.vue'), { name })

/** The pages of the list toolbar's filters. */
export const routes: Routes = {
  'html/menu/org.filter': page('org.filter'),
  'html/menu/subOrgFilter': page('org.filter'),
  'html/menu/opty.state': page('opty.state'),
  'html/menu/win.rate': page('win.rate'),
  'html/menu/opty.from': page('opty.from'),
  'html/menu/sail.area': page('sail.area'),
}
