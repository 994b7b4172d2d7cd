import { REMOVE, SAVE } from '@/records/module'
import { runAction } from '@/services/action'
import { getId } from '@/services/ids'
import { freshDeposit, type Deposit } from './dealer'
import type { TenantDealerDetail } from './detail.controller'

const PATH = '/mobile/dealerAccount'

export interface DepositTab extends Pick<TenantDealerDetail, 'dealerItem' | 'dealerCashDepositItem'> {
  saveDeposit(): Promise<void>
  removeDeposit(): Promise<void>
}

/** The one deposit account of a dealer. */
export function depositController(screen: DepositTab): void {
  const clear = () => void (screen.dealerCashDepositItem = freshDeposit())

  screen.saveDeposit = async () => {
    const deposit = screen.dealerCashDepositItem
    // Kept for every attempt: there is never a second account.
    deposit.id ||= getId()
    if (deposit.dataOperationType === 'new') deposit.accntId = screen.dealerItem.id
    const saved = await runAction<Deposit>({ path: `${PATH}/upsert`, about: deposit, body: deposit, ...SAVE })
    if (saved) deposit.dataOperationType = ''
  }
  screen.removeDeposit = async () => {
    const { id } = screen.dealerCashDepositItem
    if (!id) return clear()
    const gone = await runAction({ method: 'GET', path: `${PATH}/deleteById`, body: { id }, ...REMOVE })
    if (gone) clear()
  }
}
