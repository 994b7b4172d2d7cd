import { isEmpty } from '@/app/helpers'
import { addressLine, type Line } from '@/components/rowLines'
import type { Account } from '@/services/account'
import { getlov } from '@/services/lov'

/**
 * An outlet or KA store in a list. A list that shows how much is done there, visits or lines of orders, names the kind of
 * its rows; `stored` on the phone an outlet knows its visits without a level too.
 */
export function dotLines(row: Account, acctType?: Account['acctType'], stored = false): Line[] {
  // An outlet that was given no level has no count of visits either.
  const hasVisits = acctType === 'Store' && (row.visitedCount ?? '') !== '' && (stored || row.dotGrade !== '')
  const orderLines = acctType === 'KAStore' ? Number(row.acctDiretOrederCount ?? 0) : 0
  return [
    {
      text: row.acctCode,
      tags: [orderLines && `${orderLines} 行`],
      end: [hasVisits ? `${row.visitedCount}次` : '', { text: getlov(row.terminalType, 'QZ_ACC_CHANNELE') }, { text: row.dotGrade, tone: 'strong' }],
    },
    { text: row.acctName, name: true, end: isEmpty(row.primaryPostnEmpName) ? [] : [{ text: row.primaryPostnEmpName, icon: 'user' }] },
    addressLine([row.province, row.city, row.district, row.address], !isEmpty(row.lng) && !isEmpty(row.lat)),
  ]
}
