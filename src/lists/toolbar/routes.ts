/*
 * Maps paths of the toolbar's filters to one dynamically imported component, whose `name` decides
 * which filter it shows. The two organisation paths share a name, so an organisation that is
 * opened gets the same kind of page as the one above it.
 */
import { screen, type Page, type Routes } from '@/app/pages'
import type { ChoiceName } from './filterPage'

declare module '@/app/pages' {
  interface Pages {
    'html/menu/org.filter': undefined
    'html/menu/subOrgFilter': undefined
    'html/menu/opty.state': undefined
    'html/menu/win.rate': undefined
    'html/menu/opty.from': undefined
    'html/menu/sail.area': undefined
  }
}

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
