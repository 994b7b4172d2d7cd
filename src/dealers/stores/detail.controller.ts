import { showAlert } from '@/app/alert'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { passes } from '@/forms/checks'
import { BasicItemController, type ItemScreen } from '@/lists/basic'
import { gotoMenu } from '@/navigation/menus'
import { filteredList, type Filtered } from '@/records/filtered'
import { getId } from '@/services/ids'
import { spliceOne, type PageInfo } from '@/services/page'
import { commitAccount, deleteAccount, freshAccount, isNew, mayCommit, saveAccount } from '../tenant/account'
import type { Design, Inspection } from './records'
import { storeChecks, type TenantStore } from './store'

/** What the list of stores offers, where one lies below. */
interface Opener {
  storePageInfo: PageInfo<TenantStore>
  storeNavigator: PageStack
  initData(): void
}

export interface TenantStoreDetail extends ItemScreen, Opener {
  storeItem: TenantStore
  storeItemMainNavigator: PageStack
  PxaItemTabInfo: DetailTab[]
  designs: Filtered<Design, object>
  inspections: Filtered<Inspection, object>
  back(): void
  save(): Promise<void>
  commit(): Promise<void>
  remove(): Promise<void>
}

export function tenantStoreController(screen: TenantStoreDetail): void {
  BasicItemController(screen, {
    currentItemDataVar: 'storeItem',
    defaultItemInfo: () => freshAccount(getId(), 'STORE', 'Application'),
  })
  const { storeItem: store } = screen
  const stack = root.otherModelToStoreNavigator ?? screen.storeNavigator
  const ofStore = <R extends object>(path: string) =>
    filteredList<R, object>({ path: `${path}/queryByExamplePage`, defaults: () => ({}), params: () => ({ acctId: store.id }), waits: true })
  const designs = ofStore<Design>('/mobile/storeDesign')
  const inspections = ofStore<Inspection>('/mobile/storeInspect')

  /** Whoever opened the store for a record of his own is told, and tells the user by what he shows. */
  function returned(result?: TenantStore): boolean {
    const changed = root.initStoreCallback
    if (!changed) return false
    root.storeItem = result
    root.initStoreCallback = undefined
    changed()
    stack.popPage()
    return true
  }

  async function save() {
    if (!passes(store, storeChecks)) return
    const wasNew = isNew(store)
    const reply = await saveAccount(store)
    if (!reply || returned(reply.result)) return
    Object.assign(store, reply.result)
    if (wasNew) gotoMenu('store')
    else stack.popPage()
    showAlert('保存成功!')
  }

  async function commit() {
    if (!passes(store, storeChecks) || !mayCommit(store, ['Application', '申请'], '非申请状态的门店不能提交')) return
    const reply = await commitAccount(store)
    if (!reply || returned(reply.result)) return
    if (isNew(store)) gotoMenu('store')
    else {
      stack.popPage()
      screen.initData()
    }
    showAlert('提交成功!')
  }

  async function remove() {
    if (!(await deleteAccount(store)) || returned()) return
    spliceOne(screen.storePageInfo, store.id)
    stack.popPage()
    showAlert('已删除')
  }

  Object.assign(screen, {
    storeItemMainNavigator: createStack(),
    designs,
    inspections,
    PxaItemTabInfo: [
      { name: '基本信息', iconValue: 'home', url: 'html/store/store.item' },
      { name: '门店装修与设计', iconValue: 'edit', url: 'html/store/store.design.list', initFunction: designs.find },
      { name: '门店稽查', iconValue: 'flag', url: 'html/store/store.inspect.list', initFunction: inspections.find },
    ],
    back: () => stack.popPage(),
    save,
    commit,
    remove,
  } satisfies Partial<TenantStoreDetail>)
}
