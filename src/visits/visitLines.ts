import { isEmpty } from '@/app/helpers'
import { addressLine, type Line } from '@/components/rowLines'
import { getlov } from '@/services/lov'
import type { Visit } from './records'

const clock = (text: string) => text.slice(11, 16)
export const timeSpan = ({ startDt, endDt }: Pick<Visit, 'startDt' | 'endDt'>): string => (startDt && endDt ? `${clock(startDt)}-${clock(endDt)}` : '')

/** Tells dealers and chains from the outlets in a list. */
export const dealerMark = ({ acctType }: Visit) => ['Dealer', 'KA'].includes(acctType) && getlov(acctType, 'QZ_ACC_STYLE')

/** Where a visit goes, and when. A list of the user's own visits leaves level and channel out. */
export const visitLines = (visit: Visit, tempTag: string, isBrief = false, mark?: unknown): Line[] => [
  visit.dotName,
  {
    text: timeSpan(visit),
    tags: [
      mark,
      visit.isTemp === 'Y' && tempTag,
      ...(isBrief ? [] : [getlov(visit.acctLevel, 'QZ_ACC_LEVEL'), getlov(visit.terminalType, 'QZ_ACC_CHANNELE')]),
    ],
  },
  addressLine([visit.province, visit.city, visit.address], !isEmpty(visit.longitude) && !isEmpty(visit.latitude)),
]
