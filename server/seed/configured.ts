/*
 * Gives up to 45 outlets of the POS-NJ positions a freezer check, and those with a warm freezer a
 * follow-up about the repair.
 */
import type { Seeder } from './world.ts'

/** The last rounds past the freezers that stand in the outlets. */
export const configured: Seeder = ({ store, between, past }) => {
  const outlets = store.list('account').filter(({ acctType, postnId }) => acctType === 'Store' && String(postnId).startsWith('POS-NJ'))
  outlets.slice(0, 45).forEach((outlet, number) => {
    const { id: acctId, acctName, acctParentId, acctParentName, postnId, orgId, orgName, empId, createdBy, province, city, district } = outlet
    // Numbers 0, 6, 12 and so on draw at least 9 degrees, above the limit of 8, and become
    // "Repair"; the others stay at 6 or below and are "Normal".
    const temperature = number % 6 ? between(2, 6) : between(9, 14)
    const created = past(number % 14, '14:20')
    store.put('freezerCheck', {
      id: `FC-${String(number + 1).padStart(4, '0')}`, code: `BG${2000 + number}`, deviceType: 'Freezer', powered: '通电',
      temperature: String(temperature), result: temperature > 8 ? 'Repair' : 'Normal', checkDate: created.slice(0, 10), remark: '',
      acctId, acctName, acctParentId, acctParentName, province, city, district, empId, emp: outlet.primaryPostnEmpName,
      orgId, orgName, ownerPostnId: postnId, ownerOrgId: orgId, createdBy, created, lastUpdated: created,
    })
    if (number % 6 === 0) {
      // accntId holds the id of the check, not of the outlet, so it must be built just as above:
      // number 6 gives FC-0007 in both.
      store.put('flowUp', {
        id: `FU-${acctId}`, type: 'accnt', accntId: `FC-${String(number + 1).padStart(4, '0')}`, description: '已联系维修，明天上门', createdBy, created,
      })
    }
  })
}
