import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Opener } from '@/records/module'
import { getlov, type Lov } from '@/services/lov'
import { loaded, LOADING, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'
import { newArticle, SUB_TYPES, TYPES, type Article } from './article'

/** How many articles there are of a category. */
interface TypeCount {
  type: string
  typeLevel: 'toptype' | 'subtype'
  num: number
  /** The category that this one is a part of. */
  parName?: string | undefined
}

/** What the list of a category and the form read. */
export interface KnowledgeBase {
  KnowledgeTopTypeNum: TypeCount[]
  KnowledgeSubTypeNum: TypeCount[]
  countState: LoadState
  /** The category that is folded out. */
  showmoreIndex: number | undefined
  /** The category whose articles are on show. */
  knowledgeType: string
  knowledgeLevel: 'top' | 'sub'
  knowledgeItem: Article
  knowledgebaseNavigator: PageStack
  opener: Opener
  getKnowledgeTypeNum(): Promise<void>
  showMore(index: number): void
  partsOf(category: TypeCount): TypeCount[]
  goKnowledgeList(type: string, level: KnowledgeBase['knowledgeLevel']): void
  newItemFromBase(): void
}

export function knowledgebaseController(screen: KnowledgeBase): void {
  const stack = createStack()
  const parentOf = ({ type }: TypeCount) => root.lov[SUB_TYPES]?.findLast(({ val }: Lov) => val === type)?.parentName
  Object.assign(screen, {
    KnowledgeTopTypeNum: [],
    KnowledgeSubTypeNum: [],
    countState: LOADING,
    showmoreIndex: undefined,
    knowledgebaseNavigator: stack,
    opener: { stack, reload: () => void screen.getKnowledgeTypeNum(), removed: () => undefined },
    async getKnowledgeTypeNum() {
      const reply = await runQuery<TypeCount[]>({
        path: '/mobile/knowledge/queryKnowledgeTypeNum', refused: '查询失败：', failed: '错误：请求失败,请稍后重试!',
      })
      screen.countState = loaded(!reply)
      if (!reply) return
      screen.KnowledgeTopTypeNum = reply.result.filter(({ typeLevel }) => typeLevel === 'toptype')
      screen.KnowledgeSubTypeNum = reply.result.filter(({ typeLevel }) => typeLevel === 'subtype').map((row) => ({ ...row, parName: parentOf(row) }))
    },
    showMore: (index) => void (screen.showmoreIndex = screen.showmoreIndex === index ? undefined : index),
    // Servers name the category by its code or by its text.
    partsOf({ type }) {
      const name = getlov(type, TYPES)?.toLowerCase()
      return screen.KnowledgeSubTypeNum.filter(({ parName }) => parName && (parName === type || (name && parName.toLowerCase().includes(name))))
    },
    goKnowledgeList(type, level) {
      Object.assign(screen, { knowledgeType: type, knowledgeLevel: level })
      stack.pushPage('html/knowledgebase/knowledge.list')
    },
    newItemFromBase() {
      screen.knowledgeItem = newArticle()
      stack.pushPage('html/knowledgebase/knowledge.item.for.new')
    },
  } satisfies Partial<KnowledgeBase>)
  void screen.getKnowledgeTypeNum()
}
