import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { createStack, type PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import { passes } from '@/forms/checks'
import { BasicItemController, type ItemScreen } from '@/lists/basic'
import { gotoMenu } from '@/navigation/menus'
import { filteredList, type Filtered } from '@/records/filtered'
import { ownAddress } from '@/records/ownAddress'
import { getId } from '@/services/ids'
import { spliceOne } from '@/services/page'
import { commitAccount, deleteAccount, freshAccount, isNew, mayCommit, saveAccount } from './account'
import { dealerChecks, type TenantDealer } from './dealer'
import type { TenantDealers } from './list.controller'

/** The lists in the tabs of a dealer. */
type TabName = 'contact' | 'addr' | 'bill' | 'store' | 'agreement'

export interface TenantDealerDetail extends ItemScreen, Omit<TenantDealers, keyof ItemScreen> {
  dealerItemMainNavigator: PageStack
  PxaItemTabInfo: DetailTab[]
  lists: Record<TabName, Filtered<object, object>>
  save(): Promise<void>
  commit(): Promise<void>
  remove(): Promise<void>
}

/** The head of the dealer as the contacts tab has left it. A head that is chosen later counts more. */
interface Head {
  id?: string
  acctId?: string
  isLegalRepresent?: string
}

export function tenantDealerController(screen: TenantDealerDetail): void {
  BasicItemController(screen, {
    currentItemDataVar: 'dealerItem',
    defaultItemInfo: () => freshAccount(getId(), 'DEALER1', 'Prospect'),
  })
  const { dealerItem: dealer, dealerNavigator, security } = screen
  const accountOperation = () => dealer.dataOperationType
  const list = (path: string, params: () => object) => filteredList<object, object>({ path, defaults: () => ({}), params, waits: true })
  const lists: TenantDealerDetail['lists'] = {
    contact: list('/mobile/accntContact/queryContactList', () => ({ effectiveFlag: 'Y', accntId: dealer.id, security, accountOperation: accountOperation() })),
    addr: list('/mobile/accntAddress/queryAdressList', () => ({ accntId: dealer.id, security, accountOperation: accountOperation() })),
    bill: list('/mobile/accntBillInfo/queryBillInfoList', () => ({ accntId: dealer.id })),
    store: list('/mobile/account/queryStoreList', () => ({ acctParentId: dealer.id })),
    agreement: list('/mobile/agreement/queryByExamplePage', () => ({ accntId: dealer.id })),
  }
  const tab = (name: string, iconValue: string, page: string, shows?: TabName): DetailTab => ({
    name, iconValue, url: `html/dealer/${page}`, ...(shows && { initFunction: lists[shows].find }),
  })

  root.parentObject = dealer
  onScopeDispose(() => {
    if (root.parentObject === dealer) root.parentObject = undefined
    // Marks on it were about this dealer.
    root.contactItem = undefined
  }, true)

  function takeHead() {
    const head = root.contactItem as Head | undefined
    if (head?.isLegalRepresent === 'Y' && head.acctId === dealer.id && head.id) dealer.contactId = head.id
  }

  const address = ownAddress('注册地址')
  function saveAddress() {
    const { province, city, district, town, country, id: acctId } = dealer
    address({ province, city, district, town, country, isDefault: 'Y', acctId })
  }

  async function save() {
    if (!passes(dealer, dealerChecks)) return
    const wasNew = isNew(dealer)
    if (wasNew) saveAddress()
    takeHead()
    const saved = await saveAccount<TenantDealer>(dealer)
    if (!saved) return
    Object.assign(dealer, saved.result)
    root.parentObject = undefined
    if (wasNew) gotoMenu('dealer')
    else dealerNavigator.popPage()
    showAlert('保存成功!')
  }

  async function commit() {
    if (!passes(dealer, dealerChecks) || !mayCommit(dealer, ['Prospect', '潜在'], '非潜在状态的经销商不能提交')) return
    takeHead()
    if (!(await commitAccount(dealer))) return
    root.parentObject = undefined
    dealerNavigator.popPage()
    screen.initData()
    showAlert('提交成功!')
  }

  async function remove() {
    if (!(await deleteAccount(dealer))) return
    spliceOne(screen.dealerPageInfo, dealer.id)
    dealerNavigator.popPage()
    showAlert('已删除')
  }

  Object.assign(screen, {
    dealerItemMainNavigator: createStack(),
    lists,
    PxaItemTabInfo: [
      tab('基本信息', 'home', 'dealer.item'),
      tab('联系人', 'user', 'contact.list', 'contact'),
      tab('地址', 'map-pin', 'addr.list', 'addr'),
      tab('开票信息', 'file', 'bill.list', 'bill'),
      tab('门店信息', 'folder', 'store.list', 'store'),
      tab('保证金账户', 'wallet', 'cash.deposit'),
      tab('合同信息', 'edit', 'agreement.list', 'agreement'),
    ],
    save,
    commit,
    remove,
  } satisfies Partial<TenantDealerDetail>)
}
