import { oneAtATime } from '@/app/guard'
import type { PageStack } from '@/app/stack'
import { BasicListController, type ListContract, type ListScreen } from '@/lists/basic'
import { fetchAccount, type Account, type AccountFamily } from '@/services/account'
import { openListMap } from '@/services/position'

/** A list of accounts that the server keeps. The pages of its records and maps, which lie on its stack, read it too. */
export interface AccountListScreen extends ListScreen {
  currentNavigator: PageStack
  currentType: Account['acctType']
  goToListMap(): void
  /** Takes the topmost page away and loads the list anew. */
  backToList(): void
}

/** A row opens with its whole record: the list leaves fields out. */
export function accountListController<S extends AccountListScreen>(
  screen: S, server: AccountFamily, contract: ListContract<S> & Required<Pick<ListContract<S>, 'currentItemDataVar' | 'ItemPagePath'>>,
): void {
  const { currentNavigator: stack } = screen
  const { currentItemDataVar, ItemPagePath } = contract
  BasicListController(screen, contract)
  screen.gotoItemPage = oneAtATime(async (_stack, row: object) => {
    const account = await fetchAccount(server, (row as Account).id)
    if (!account) return
    screen[currentItemDataVar] = account as S[typeof currentItemDataVar]
    stack.pushPage(ItemPagePath)
  })
  screen.goToListMap = () => openListMap(stack)
  screen.backToList = () => {
    stack.popPage()
    screen.initData()
  }
}
