import { h, type Component } from 'vue'
import type { Page } from '@/app/pages'
import type { ModuleRecord, RecordModule } from './module'

const drawnBy = <R extends ModuleRecord>(draw: () => Promise<{ default: unknown }>, load: () => Promise<RecordModule<R>>): Page => ({
  load: async () => {
    const [page, module] = await Promise.all([draw(), load()])
    return { default: () => h(page.default as Component, { module }) }
  },
})

/** The pages of a record module, for the routes of its area. */
export const listOf = <R extends ModuleRecord>(load: () => Promise<RecordModule<R>>): Page => drawnBy(() => import('./ModuleList.vue'), load)
export const formOf = <R extends ModuleRecord>(load: () => Promise<RecordModule<R>>): Page => drawnBy(() => import('./ModuleForm.vue'), load)
