import { root } from '@/app/state'
import type { HeaderView } from '@/lists/popovers'

/** What the screen shows: stock by warehouse, how it moved, what the dealer reported as sold. */
export type StockView = 'storage' | 'transaction' | 'sellVolume'

interface ViewKind {
  /** On its tab, and as the title while it is on show. */
  tab: string
  title: string
  /** The name under which it is searched. */
  model: string
  path: string
  /** The user's role decides how far it can see. */
  scoped: boolean
}

export const VIEWS: Record<StockView, ViewKind> = {
  storage: { tab: '库存', title: '我的库存交易', model: 'storageList', path: '/mobile/stockSellStorage/queryByExamplePage', scoped: true },
  transaction: { tab: '交易明细', title: '我的库存交易明细', model: 'transactionList', path: '/mobile/transaction/queryByExamplePage', scoped: true },
  sellVolume: { tab: '销量', title: '销量上传', model: 'sellVolumeList', path: '/mobile/sellVolume/queryByExamplePage', scoped: false },
}

const SCOPES = [['我的', 'my'], ['我组织的', 'org'], ['我及我下级组织的', 'subOrg'], ['所有', 'all']] as const
const SEEN = { my: 1, subOrg: 3, all: 4 }

/** The header views that the user's role offers for a list. */
export const scopesOf = (view: StockView): HeaderView[] =>
  SCOPES.slice(0, SEEN[root.ROLE_LEVEL]).map(([whose, security], at) => ({ value: VIEWS[view].title.replace('我的', whose), security, orderNum: at + 1 }))
