import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { BasicListController, type ListScreen } from '@/lists/basic'
import type { CostApply } from '@/onsite/costs'
import { filterByArea, type AreaFilter } from '@/pickers/areaFilter'
import { pageInfo, type PageInfo } from '@/services/page'

interface CostList extends ListScreen, AreaFilter {
  costPageInfo: PageInfo<CostApply>
  costItem: CostApply
}

/** What the firm pays for at outlets. */
export function costListController(screen: CostList): void {
  screen.currentNavigator = createStack()
  screen.costPageInfo = pageInfo('/qz/costApply/queryByExamplePage', { appId: root.user.appId })
  BasicListController(screen, {
    currentDataVar: 'costPageInfo',
    currentItemDataVar: 'costItem',
    currentsearchModel: 'costList',
    ItemPagePath: 'html/cost/cost.item',
  })
  filterByArea(screen, (area) => {
    const now = screen.costPageInfo
    now.params = { ...now.params, ...area }
    screen.initData()
  })
  screen.initData()
}
