import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { getlov, getlovName } from '@/services/lov'
import { pageInfo, type PageInfo } from '@/services/page'
import { newArticle, SUB_TYPES, TYPES, type Article } from './article'
import type { KnowledgeBase } from './overview.controller'

export interface Articles extends ListScreen, Pick<KnowledgeBase, 'knowledgeType' | 'knowledgeLevel' | 'knowledgeItem' | 'opener' | 'getKnowledgeTypeNum'> {
  knowledgePageInfo: PageInfo<Article>
  knowledgeListNavigator: PageStack
}

/** The articles of one category. */
export function knowledgeListController(screen: Articles): void {
  const { knowledgeType: type, knowledgeLevel } = screen
  const isPart = knowledgeLevel === 'sub'
  const stack = createStack()
  Object.assign(screen, {
    knowledgeListNavigator: stack,
    knowledgePageInfo: pageInfo<Article>('/mobile/knowledge/queryByExamplePage', { [isPart ? 'subType' : 'type']: type }),
    opener: {
      stack,
      reload() {
        screen.initData()
        void screen.getKnowledgeTypeNum()
      },
      removed: () => undefined,
    },
  } satisfies Partial<Articles>)
  BasicListController(screen, {
    currentDataVar: 'knowledgePageInfo', currentItemDataVar: 'knowledgeItem', currentsearchModel: 'knowledge',
    title: `${String(getlov(type, isPart ? SUB_TYPES : TYPES) ?? '')}知识文章`, ItemPagePath: 'html/knowledgebase/knowledge.item.for.show',
  })
  screen.newItemPage = () => {
    // An article of a part belongs to the category above it too.
    const above = isPart && root.lov[SUB_TYPES]?.find(({ val }) => val === type)?.parentName
    const category = isPart ? { ...(above && { type: getlovName(above, TYPES) }), subType: type } : { type }
    screen.knowledgeItem = { ...newArticle(), ...category }
    stack.pushPage('html/knowledgebase/knowledge.item.for.new')
  }
  screen.initData()
}
