import type { Routes } from '@/app/pages'
import Home from './Home.vue'

export const routes: Routes = {
  // Always the first to be shown: it comes with the main page.
  'html/main/main': { component: Home },
}
