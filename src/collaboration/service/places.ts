import type { PageStack } from '@/app/stack'
import { homepageNavigator } from '@/navigation/container'
import { pick } from '@/pickers/protocol'

/** Whom a record is about, and whose it is. */
export interface Placed {
  acctId?: string
  acctName?: string
  orgId?: string
  orgName?: string
}

export async function chooseCustomer(record: Placed, stack: PageStack): Promise<void> {
  const customer = await pick('accnt.pick', stack, { currentSelectAccnt: record.acctId })
  if (customer !== undefined) Object.assign(record, { acctId: customer?.id ?? '', acctName: customer?.acctName ?? '' })
}

export async function chooseOrg(record: Placed): Promise<void> {
  const org = await pick('org.pick', homepageNavigator, {})
  if (org) Object.assign(record, { orgId: org.id, orgName: org.orgName })
}
