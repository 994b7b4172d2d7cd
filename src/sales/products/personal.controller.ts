import { root } from '@/app/state'
import { byShortNames } from '@/goods/shortNames'
import { runAction } from '@/services/action'
import { pageInfo, queryNextPageInfo, queryInto, type PageInfo } from '@/services/page'

type Choice = 'Y' | 'N'

interface PersonalProduct {
  id: string
  prodId: string
  prodName?: string
  prodCode?: string
  abbreviation?: string
  /** As the server has it. */
  selectStatus?: Choice
  /** As the user has switched it. */
  useStatus?: boolean
}

/** A switch that is not saved yet. */
interface Pending {
  id: string
  prodId: string
  userId: string
  selectStatus: Choice
}

export interface PersonalProducts {
  prodPageInfo: PageInfo<PersonalProduct>
  setProdList: Pending[]
  initProd(): void
  searchMore(): void
  setProduct(row: PersonalProduct): void
  save(): Promise<void>
}

/** Those whose rows were not switched among the others: twice is as it was. */
const without = (switches: Pending[], others: Pending[]) => switches.filter(({ id }) => !others.some((other) => other.id === id))

const ANSWERS = { refused: '操作失败：', failed: '操作异常' }

export function personalProductsController(screen: PersonalProducts): void {
  const userId = root.user.id
  let isFilled = false

  /** Rows that were there before keep what the user has switched. */
  const arrived = ({ list }: PageInfo<PersonalProduct>, before = 0) => {
    for (const row of list.slice(before)) row.useStatus = row.selectStatus === 'Y'
  }
  async function initNewProd() {
    const body = { userId, postnType: root.user.postnType }
    if (await runAction({ path: '/mobile/personalProduct/insertProduct', about: screen, body, done: '同步成功', ...ANSWERS })) screen.initProd()
  }

  Object.assign(screen, {
    setProdList: [],
    initProd() {
      const query = { ...pageInfo<PersonalProduct>('/mobile/personalProduct/queryAll', { userId, searchText: '' }), scrolls: true as const }
      queryInto(screen, 'prodPageInfo', query, (now) => {
        // Once: what stays empty then has nothing to offer.
        if (!now.list.length && !isFilled) void initNewProd()
        isFilled = true
        now.list = byShortNames(now.list)
        arrived(now)
      })
    },
    searchMore() {
      const { currentCount } = screen.prodPageInfo
      screen.prodPageInfo = queryNextPageInfo(screen.prodPageInfo, (now) => arrived(now, currentCount))
    },
    setProduct(row) {
      row.useStatus = !row.useStatus
      const { id, prodId } = row
      const rest = screen.setProdList.filter((pending) => pending.id !== id)
      // Switched twice it is as it was.
      const isBack = rest.length < screen.setProdList.length
      screen.setProdList = isBack ? rest : [...rest, { id, prodId, userId, selectStatus: row.useStatus ? 'Y' : 'N' }]
    },
    async save() {
      const sent = screen.setProdList
      // The user may go on switching before a slow answer comes.
      screen.setProdList = []
      if (await runAction({ path: '/mobile/personalProduct/batchInsert', about: screen, body: sent, done: '更新成功', ...ANSWERS })) return
      const since = screen.setProdList
      screen.setProdList = [...without(sent, since), ...without(since, sent)]
    },
  } satisfies Partial<PersonalProducts>)
  screen.initProd()
}
