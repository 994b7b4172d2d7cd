/*
 * Builds a route's page by loading the shared component and the report's description in parallel,
 * then rendering one with the other.
 */
import { h, type Component } from 'vue'
import type { Page } from '@/app/pages'
import type { Report } from './report'

/** The page of a report, for the routes. */
export const reportOf = <Q extends object, R extends object, D>(load: () => Promise<Report<Q, R, D>>): Page => ({
  load: async () => {
    const [page, report] = await Promise.all([import('./ReportPage.vue'), load()])
    return { default: () => h(page.default as Component, { report }) }
  },
})
