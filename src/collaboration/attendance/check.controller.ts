import { showAlert } from '@/app/alert'
import { getNowDateLongNoSS } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { gotoMenu } from '@/navigation/menus'
import type { SignStatus } from '@/onsite/steps'
import { photosArrived } from '@/photos/unsent'
import { metresBetween, type MapCircle, type MapMarker, type MapView } from '@/platform/places'
import { runAction } from '@/services/action'
import { queryLocationByPosition } from '@/services/position'
import { freshRecord, workplace, type AttendanceRecord } from './record'

/** The check-in, and what the map over it shows. */
export interface CheckIn {
  attendanceItem: AttendanceRecord
  /** Empty until the phone was found, or could not be. */
  isInArea: SignStatus | ''
  isLocating: boolean
  view: MapView | undefined
  markers: MapMarker[]
  circles: MapCircle[]
  ItemPageIsReadOnly: boolean
  addendanceCheckNavigator: PageStack
  getCurrentPosition(): Promise<void>
  goMap(): void
  SignSave(): Promise<void>
}

export function addendanceCheckController(screen: CheckIn): void {
  const stack = createStack()
  const isOpen = stillOpen()

  async function getCurrentPosition() {
    if (screen.isLocating) return
    screen.isLocating = true
    const outcome = await queryLocationByPosition()
    screen.isLocating = false
    if (!isOpen()) return
    if (outcome.state !== 'found') {
      screen.isInArea = 'Outrange'
      return showAlert('定位失败，请检查网络设置')
    }
    const { latitude, longitude, addr: address, country, province, city, district } = outcome.position
    // What the user is writing meanwhile stays.
    Object.assign(screen.attendanceItem, { address, latitude, longitude, country, province, city, district })
    const phone = { lng: longitude, lat: latitude }
    const target = workplace()!
    const radius = root.baiduMapScope
    // Unlike at outlets, the edge itself lies outside.
    screen.isInArea = Math.trunc(metresBetween(phone, target)) < radius ? 'Inrange' : 'Outrange'
    screen.markers = [target, { ...phone, sign: 'me', onTop: true }]
    screen.circles = [{ ...target, radius }]
    screen.view = { ...phone, zoom: 14 }
  }

  Object.assign(screen, {
    attendanceItem: freshRecord('sign'),
    isInArea: '',
    isLocating: false,
    view: undefined,
    markers: [],
    circles: [],
    ItemPageIsReadOnly: false,
    addendanceCheckNavigator: stack,
    getCurrentPosition,
    goMap: () => stack.pushPage('html/attendance/attendance.check.map'),
    async SignSave() {
      if (!photosArrived(screen.attendanceItem.id)) return
      // Whoever doesn't wait for the position can't claim to be at work.
      const status = screen.isInArea || 'Outrange'
      const failed = '签到失败'
      const body = { ...screen.attendanceItem, signDate: getNowDateLongNoSS(), status }
      if (!(await runAction({ path: '/mobile/attendance/insert', body, refused: () => failed, failed })) || !isOpen()) return
      showAlert(status === 'Inrange' ? '范围内签到' : '范围外签到')
      gotoMenu('attendance')
    },
  } satisfies CheckIn)
  void getCurrentPosition()
}
