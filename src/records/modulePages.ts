import { h, type Component } from 'vue'
import type { Page } from '@/app/pages'
import type { FormKind, ModuleRecord, RecordModule } from './module'

type Drawing = () => Promise<{ default: unknown }>

const drawnBy = (draw: Drawing, load: () => Promise<object>): Page => ({
  load: async () => {
    const [page, module] = await Promise.all([draw(), load()])
    return { default: () => h(page.default as Component, { module }) }
  },
})

/** The pages of a record module, for the routes of its area. `draw` is a page of the module's own, which gets the description. */
export const listOf = <R extends ModuleRecord>(load: () => Promise<RecordModule<R>>, draw: Drawing = () => import('./ModuleList.vue')): Page => drawnBy(draw, load)
export const formOf = <R extends ModuleRecord>(load: () => Promise<FormKind<R>>, draw: Drawing = () => import('./ModuleForm.vue')): Page => drawnBy(draw, load)
