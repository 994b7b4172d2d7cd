import { createStack, type PageStack } from '@/app/stack'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { wordsOf } from '@/services/http'
import { pageInfo, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'

/** A display in a shop, shown to customers. */
interface Case {
  id: string
  mainImgUrl?: string
  space?: string
  style?: string
  imgList?: { id?: string; url: string }[]
}

/** What the gallery is narrowed by, each with its value list. */
export const FILTERS = { space: ['空间', 'PROD_SPACE'], style: ['风格', 'PROD_STYLE'], color: ['颜色', 'COLOR_PREFERENCE'] } as const
export type FilterType = keyof typeof FILTERS

export interface Cases extends ListScreen {
  caseBasePageInfo: PageInfo<Case>
  caseBaseItem: Case
  caseBaseNavigator: PageStack
  /** The filter that the bar works on. */
  currentFilterType: FilterType | undefined
  /** Its entries are on show. */
  isShowing: boolean
  /** The chosen code of each; empty once a choice was taken back. */
  chosen: Partial<Record<FilterType, string>>
  togglePopover(type: FilterType): void
  canclePopover(): void
  chooseItems(code: string): void
  confirmQuery(): void
  gotoDetail(row: Case): Promise<void>
}

export function casesController(screen: Cases): void {
  const stack = createStack()
  Object.assign(screen, {
    caseBasePageInfo: pageInfo<Case>('/mobile/CaseBase/queryByExamplePage'),
    caseBaseNavigator: stack,
    currentFilterType: undefined,
    isShowing: false,
    chosen: {},
    // The first tap on a title only makes it the current one.
    togglePopover(type) {
      if (type === screen.currentFilterType) screen.isShowing = !screen.isShowing
      else screen.currentFilterType = type
    },
    canclePopover: () => void (screen.isShowing = false),
    chooseItems(code) {
      const type = screen.currentFilterType!
      screen.chosen[type] = screen.chosen[type] === code ? '' : code
    },
    confirmQuery() {
      screen.isShowing = false
      Object.assign(screen.caseBasePageInfo.params, screen.chosen)
      screen.reload()
    },
    async gotoDetail({ id }) {
      const reply = await runQuery<Case>({
        path: '/mobile/CaseBase/queryById', params: { id }, refused: '请求异常:', failed: (failure) => `出现异常:${wordsOf(failure)}`,
      })
      if (!reply) return
      screen.caseBaseItem = reply.result
      stack.pushPage('html/casebase/case.base.item')
    },
  } satisfies Partial<Cases>)
  BasicListController(screen, {
    currentDataVar: 'caseBasePageInfo', currentItemDataVar: 'caseBaseItem', currentsearchModel: 'caseBaseList', ItemPagePath: 'html/casebase/case.base.item',
  })
  screen.initData()
}
