import type { Routes } from '@/app/pages'

export const routes: Routes = {}
