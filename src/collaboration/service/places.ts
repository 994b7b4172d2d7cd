import type { PageStack } from '@/app/stack'
import type { Row } from '@/forms/row'
import { homepageNavigator } from '@/navigation/container'
import { pickCustomer } from '@/pickers/customer'
import { pick } from '@/pickers/protocol'

/** Whom a record is about, and whose it is. Some have his address or the number of his contract. */
export interface Placed {
  acctId?: string
  acctName?: string
  orgId?: string
  orgName?: string
  province?: string
  city?: string
  district?: string
  street?: string
  contractCode?: string
}

const NOBODY: Placed = { province: '', city: '', district: '', street: '', contractCode: '' }

export const chooseCustomer = (record: Placed, stack: PageStack) => pickCustomer(record, ['acctId', 'acctName'], stack, () => Object.assign(record, NOBODY))

export const orgRow: Row<Placed> = {
  kind: 'pick', name: 'orgName', label: '组织',
  async pick(record) {
    const org = await pick('org.pick', homepageNavigator, { currentSelectOrgId: record.orgId })
    if (org) Object.assign(record, { orgId: org.id, orgName: org.orgName })
  },
  clear: (record) => Object.assign(record, { orgId: '', orgName: '' }),
}
