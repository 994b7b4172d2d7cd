import type { PageStack } from '@/app/stack'
import { StatusListController, type StatusContract, type StatusListScreen } from '@/lists/statusList'
import { isWebAddress } from '@/platform/browser'
import type { PageInfo } from '@/services/page'

/** What the dealer and the firm agree on each month, whatever it is about. */
export interface Statement {
  id: string
  accountMonth?: string
  /** 'To Confirm' waits for the dealer. */
  status?: string
  /** 'New' until it is signed. */
  signStatus?: string
  signatory?: string
  signDate?: string
  deadLine?: string
  lastUpdated?: string
}

export interface Statements extends StatusListScreen {
  /** Where the page to reject or to sign on was opened last. */
  currentNextNavigator: PageStack
  /** Loads the first page without a search text, with the other filters as they are. */
  refresh(): void
}

const monthOf = (day: string) => `${day.slice(0, 4)}年${Number(day.slice(5, 7))}月`

type Kind<S> = Omit<StatusContract<S>, 'statusParam' | 'hiddenStatuses' | 'dayParam' | 'dayText'>

/** The list of statements of one kind: by status and by month. */
export function StatementsController<S extends Statements>(screen: S, kind: Kind<S>): void {
  StatusListController(screen, { ...kind, statusParam: 'status', hiddenStatuses: ['New', 'In Process'], dayParam: 'accountMonth', dayText: monthOf })
  screen.refresh = () => {
    ;(screen[kind.currentDataVar] as PageInfo<unknown>).params.searchText = ''
    screen.reload()
  }
  screen.initData()
}

/** What the server answers to a signature: where it is given. */
export interface Signing {
  operateUrl?: string
}

/** The page to sign on, if there is one. Any other address would run with the rights of the app. */
export const signingAddress = (signing: Signing | null | undefined): string | undefined =>
  isWebAddress(signing?.operateUrl ?? '') ? signing!.operateUrl : undefined

/** Answers of the server to a confirmation or a signature. */
export const ASKED = { refused: '请求失败', failed: '请求异常' }

export const isSigned = ({ signStatus }: Statement): boolean => signStatus !== 'New'
export const awaitsDealer = ({ status }: Statement): boolean => status === 'To Confirm'
/** Agreed to, by the dealer or because the time was up. */
export const isConfirmed = ({ status }: Statement): boolean => status === 'Confirmed' || status === 'System Confirm'
