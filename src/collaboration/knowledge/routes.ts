import type { Routes } from '@/app/pages'
import { formOf } from '@/records/modulePages'

declare module '@/app/pages' {
  interface Pages {
    'html/knowledgebase/knowledge.list': undefined
    'html/knowledgebase/knowledge.item.for.new': undefined
    'html/knowledgebase/knowledge.item.for.show': undefined
  }
}

export const routes: Routes = {
  'html/knowledgebase/knowledgebase': () => import('./overview.vue'),
  'html/knowledgebase/knowledge.list': () => import('./articles.vue'),
  'html/knowledgebase/knowledge.item.for.new': formOf(async () => (await import('./writing')).writing, () => import('./writing.vue')),
  'html/knowledgebase/knowledge.item.for.show': () => import('./article.vue'),
}
