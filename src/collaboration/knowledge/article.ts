import { getNowDateLongNoSS } from '@/app/helpers'
import { root } from '@/app/state'
import { getId } from '@/services/ids'
import type { ModuleRecord } from '@/records/module'

export interface Article extends ModuleRecord {
  title?: string
  /** Its category, and the part of that. */
  type?: string
  subType?: string
  content?: string
  /** Written in the office, with markup, or on a phone. */
  source?: 'PC' | 'APP'
  author?: string
  created?: string
}

export const TYPES = 'KNOWLEDGE_TYPE'
export const SUB_TYPES = 'KNOWLEDGE_SECONDARY_TYPE'

/** An article to be written; its photos hang on the id from now on. */
export const newArticle = (): Article => ({ id: getId(), dataOperationType: 'new', created: getNowDateLongNoSS(), author: root.user.name })
