import type { PageStack } from '@/app/stack'
import type { Row } from '@/forms/row'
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

export const orgRow: Row<Placed> = {
  kind: 'pick', name: 'orgName', label: '组织',
  async pick(record) {
    const org = await pick('org.pick', homepageNavigator, { currentSelectOrgId: record.orgId })
    if (org) Object.assign(record, { orgId: org.id, orgName: org.orgName })
  },
  clear: (record) => Object.assign(record, { orgId: '', orgName: '' }),
}
