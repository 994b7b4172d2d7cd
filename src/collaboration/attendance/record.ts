import { isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import type { SignStatus } from '@/onsite/steps'
import type { Place } from '@/platform/places'
import { getId } from '@/services/ids'

/** Coming to work, or leave. */
export interface AttendanceRecord {
  id: string
  userId: string
  type: 'sign' | 'leave'
  /** Whether somebody signed within range, or how far his leave has come. */
  status: SignStatus | 'New' | 'Approved' | 'Refused' | ''
  /** First and last day of leave. */
  startTime: string
  endTime: string
  comments: string
  signDate: string
  address: string
  longitude: number | ''
  latitude: number | ''
  country: string
  province: string
  city: string
  district: string
}

/** A record of the user, with the id that it keeps however often it is sent. */
export const freshRecord = (type: AttendanceRecord['type'], more: Partial<AttendanceRecord> = {}): AttendanceRecord => ({
  id: getId(), userId: root.user.id, type, status: '', startTime: '', endTime: '', comments: '', signDate: '',
  address: '', longitude: '', latitude: '', country: '', province: '', city: '', district: '', ...more,
})

/** Where the user comes to work: the firm's own people at their organisation, others at their account. */
export function workplace(): Place | undefined {
  const { isCorvel, orgLng, orgLat, acctLng, acctLat } = root.user
  const [lng, lat] = isCorvel === 'Y' ? [orgLng, orgLat] : [acctLng, acctLat]
  return isEmpty(lng) && isEmpty(lat) ? undefined : { lng: Number(lng) || 0, lat: Number(lat) || 0 }
}
