import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { valueLists } from '../../seed/valueLists.ts'

/** The two levels of categories: the field of an article, and the value list. */
const LEVELS = [['toptype', 'type', 'KNOWLEDGE_TYPE'], ['subtype', 'subType', 'KNOWLEDGE_SECONDARY_TYPE']] as const

/** Articles that colleagues write for each other. */
export const knowledge: Family = (api) => {
  api.get('/mobile/knowledge/queryKnowledgeTypeNum', ({ store }) =>
    LEVELS.flatMap(([typeLevel, field, list]) =>
      valueLists
        .filter(({ type }) => type === list)
        .map(({ val }) => ({ type: val, typeLevel, num: store.list('knowledge').filter((row) => row[field] === val).length })),
    ),
  )
  api.list('/mobile/knowledge/queryByExamplePage', {
    kind: 'knowledge', match: ['type', 'subType'], search: ['title', 'content', 'author'], sort: '-created',
  })
  api.save('/mobile/knowledge/insert', {
    kind: 'knowledge',
    check(row, { user }, old) {
      if (!row.title || !row.type || !row.content) refuse('标题、分类和内容不能为空')
      // What comes from phones is plain text.
      Object.assign(row, { author: user.name, source: old?.source ?? 'APP' })
    },
  })
}
