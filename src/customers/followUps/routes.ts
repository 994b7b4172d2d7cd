/*
 * Registers the follow-up writer's page, loaded on demand.
 */
import type { Routes } from '@/app/pages'

declare module '@/app/pages' {
  interface Pages { 'html/common/flow.up': undefined }
}

export const routes: Routes = { 'html/common/flow.up': () => import('./writer.vue') }
