/*
 * Locates the phone, measures it against the outlet and records a sign-in or sign-out in two
 * steps: first the attendance, then its link to the visit. Questions about earlier signs are sent
 * when the screen opens and awaited at the tap, so the user waits less. Only when both steps have
 * succeeded are the shared visit and requirement set changed and the page closed. When the screen
 * goes away after an attempt, `stepDataSubmit` is emitted, whether or not the attempt succeeded.
 */
import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { oneAtATime } from '@/app/guard'
import { getNowDateLongNoSS } from '@/app/helpers'
import { root } from '@/app/state'
import { placeOfRow, type MapCircle, type MapMarker, type MapView } from '@/maps/map'
import { deviceUUID } from '@/platform/device'
import { runAction } from '@/services/action'
import { getId, getServiceTime } from '@/services/base'
import { http, type Envelope } from '@/services/http'
import { queryLocationByPosition, type Position } from '@/services/position'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import type { VisitHeader } from './header.controller'
import type { SignStatus, VisitSign, VisitStatus } from './records'
import { judge } from './rules'

export interface SignMap {
  signName: string
  isLocating: boolean
  /** Whole metres between phone and outlet; none before the phone is found. */
  distance: number | undefined
  /**
   * `Outrange` until a place has been found and judged, so nobody can sign in before that.
   */
  status: SignStatus
  view: MapView | undefined
  markers: MapMarker[]
  circles: MapCircle[]
  createMap(): Promise<void>
  signSave(type: 'signIn' | 'signOut'): Promise<void>
}

/**
 * Signing out too far away is allowed, but makes the visit a failed one.
 */
const ENDS: Record<SignStatus, VisitStatus> = { Inrange: 'visited', Outrange: 'visitFail' }

/** Signs in at the outlet, or out. Its records keep their ids, so that a repeated tap stores nothing twice. */
export function visitCheckMapController(screen: SignMap & VisitHeader): void {
  const { kind, visitData: visit, visitStepList: set } = screen
  const isSignIn = screen.isChecked === 'checkIn'
  const direction = isSignIn ? 'signIn' : 'signOut'
  // The assertion relies on the visit having coordinates; the screen must not be opened for one
  // without.
  const outlet = placeOfRow({ lng: visit.longitude, lat: visit.latitude })!
  const { titles, comments, ...texts } = kind.sign
  const assistId = kind.assistId(screen)
  // Both ids are made once for the screen and not at the tap, for a retry has to send the same
  // ones.
  const attendanceId = getId()
  const visitSignId = getId()
  let position: Partial<Position> = {}
  /** Something was sent, whatever became of the answer. */
  let hasSent = false

  async function firstVisitSignFlag(): Promise<string> {
    const query = http.get<never, Envelope & { total: number }>('/mobile/attendance/queryFirstSignForVisit', { signDate: visit.schedule })
    const reply = await query.catch(() => undefined)
    // `Y` when no sign is counted for the day, `N` otherwise, and empty when the question failed;
    // that doesn't stop a sign-in.
    return reply?.success ? (reply.total > 0 ? 'N' : 'Y') : ''
  }

  /** The visit's sign-out of before, or none; an answer of `undefined` means that nobody knows. */
  async function earlierSignOut(): Promise<VisitSign | null | undefined> {
    const params = { visitId: visit.id, signType: 'signOut', ...(assistId && { assistId }) }
    const reply = await http.get<VisitSign[] | null>('/qz/visitExecuteSteps/queryVisitSign', params).catch(() => undefined)
    return reply?.success ? (reply.result?.[0] ?? null) : undefined
  }

  // Only the question that the direction needs is sent; the other one stays `undefined`.
  const asked = isSignIn ? { firstFlag: firstVisitSignFlag() } : { earlier: earlierSignOut() }

  async function createMap() {
    // A second call while the phone is being located would ask for the position twice.
    if (screen.isLocating) return
    screen.isLocating = true
    const outcome = await queryLocationByPosition()
    screen.isLocating = false
    if (outcome.state !== 'found') {
      // A failed search takes back an earlier `Inrange`.
      screen.status = 'Outrange'
      return showAlert('定位失败，请检查网络设置')
    }
    position = outcome.position
    const phone = { lng: outcome.position.longitude, lat: outcome.position.latitude }
    // The verdict uses the same radius as the circle drawn below, so the user sees the limit that
    // counts.
    Object.assign(screen, judge(phone, outlet, root.baiduMapScope))
    screen.markers = [{ ...outlet, label: visit.dotName }, { ...phone, sign: 'me', onTop: true }]
    screen.circles = [{ ...outlet, radius: root.baiduMapScope }]
    screen.view = { ...phone, zoom: 14 }
  }

  async function signSave(type: 'signIn' | 'signOut') {
    // Read before the first wait, so the check, the attendance and the visit's final status rest
    // on one verdict even if the phone is located again meanwhile.
    const { status } = screen
    if (type === 'signIn' && status === 'Outrange') return showAlert('不在打卡区域范围内，不可以打卡')
    const signDate = getNowDateLongNoSS()

    showWaitModal()
    const firstFlag = (await asked.firstFlag) ?? ''
    let earlier = await asked.earlier
    if (type === 'signOut' && earlier === undefined) {
      // Without it a second sign-out would stand beside the first.
      earlier = await earlierSignOut()
      // Kept for later taps, also when it is `null`, a certain "no sign-out yet".
      if (earlier !== undefined) asked.earlier = Promise.resolve(earlier)
    }
    hideWaitModal()
    if (type === 'signOut' && earlier === undefined) return showAlert('签退失败，请联系管理员')

    // A repeated sign-out overwrites the attendance of the first one; otherwise the screen's own
    // id is used.
    const signId = earlier?.signId ?? attendanceId
    const { latitude = '', longitude = '', addr = '', country = '', province = '', city = '', district = '' } = position
    // Set before the request and not after it, since a lost answer may still mean a stored record.
    hasSent = true
    const attendance = await runAction({
      path: '/mobile/attendance/upsert',
      body: {
        id: signId,
        userId: root.user.id,
        type: type === 'signIn' ? 'visit sign' : 'visit sign out',
        status,
        startTime: '',
        endTime: '',
        comments: comments[type],
        signDate,
        address: addr,
        longitude,
        latitude,
        country,
        province,
        city,
        district,
        firstVisitSignFlag: firstFlag,
        dataOperationType: earlier ? 'old' : 'new',
      },
      ...texts.attendance,
    })
    // No link to the visit is sent without its attendance. The next tap repeats the upsert with
    // the same id.
    if (!attendance) return

    const token = deviceUUID()
    // A repeated sign-out is already linked to the visit, so only the visit's status is updated;
    // the other two insert a link.
    const step = type === 'signIn' ? 'signIn' : earlier ? 'repeatedSignOut' : 'firstSignOut'
    const times = type === 'signIn' ? { signInTime: signDate } : { signStatus: status, signOutTime: signDate }
    const signed = await runAction({
      ...(step === 'repeatedSignOut'
        ? { path: '/qz/visitRecords/updateVisitStatus', body: { id: visit.id, token, status: ENDS[status] } }
        : {
            path: '/qz/visitExecuteSteps/insertVisitSign',
            body: { id: visitSignId, token, visitId: visit.id, signId, signType: type, assistId, ...times, setId: set?.id },
          }),
      refused: texts[step].refused,
      failed: texts[step].failed,
    })
    if (!signed) return

    const { done } = texts[step]
    showAlert(typeof done === 'string' ? done : done[status])
    // `visit` is the object that the screen was given, so whoever shares it sees the new status
    // without loading.
    visit.status = type === 'signIn' ? 'visitting' : ENDS[status]
    if (type === 'signIn') visit.setId = set?.id ?? ''
    if (set) Object.assign(set, type === 'signIn' ? { signInTime: signDate } : { signOutTime: signDate })
    screen.currentItemNavigator.popPage()
  }

  Object.assign(screen, {
    signName: titles[direction],
    isLocating: false,
    distance: undefined,
    status: 'Outrange',
    view: undefined,
    markers: [],
    circles: [],
    createMap,
    signSave: oneAtATime(signSave),
  } satisfies SignMap)

  // Also after a failure: the server may have what only its answer got lost of.
  onScopeDispose(() => hasSent && emit('stepDataSubmit'))
  // Comes after the fields are set, as `Object.assign` would otherwise reset `isLocating` while
  // the search is running.
  void createMap()
  void getServiceTime()
}
