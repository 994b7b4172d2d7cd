import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import type { PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import type { MapCircle, MapMarker, MapView, Place } from '@/platform/places'
import { getServiceTime } from '@/services/clock'
import { queryLocationByPosition, type Position } from '@/services/position'
import { judge, type SignStatus } from './steps'

/** What is signed on the map, and how. */
export interface Signing {
  type: 'signIn' | 'signOut'
  title: string
  outlet: Place & { name: string }
  /** Whether the phone is where it should be. Outside, nobody signs in. */
  range: Record<SignStatus, string>
  /** Stores the sign and tells the user. True when the map has served. */
  save(status: SignStatus, position: Partial<Position>): Promise<boolean>
  /** Runs when the map is left after a try to sign: the server may have what only its answer got lost of. */
  tried?(): void
}

/** What the sign map reads from the screen that opened it. */
export interface SignOpener {
  signing: Signing
  /** The time at which the user chose to sign, as text. */
  checkTime: string
  /** The stack that the screen lies on. */
  currentItemNavigator: PageStack
}

export interface SignMap {
  isLocating: boolean
  /** Whole metres between phone and outlet; none before the phone is found. */
  distance: number | undefined
  status: SignStatus
  view: MapView | undefined
  markers: MapMarker[]
  circles: MapCircle[]
  createMap(): Promise<void>
  signSave(): Promise<void>
}

/** Finds the phone, and signs in or out at the outlet. */
export function visitCheckMapController(screen: SignMap & SignOpener): void {
  const { type, outlet, range, save } = screen.signing
  let position: Partial<Position> = {}
  let hasSent = false
  const isOpen = stillOpen()

  async function createMap() {
    if (screen.isLocating) return
    screen.isLocating = true
    const outcome = await queryLocationByPosition()
    screen.isLocating = false
    if (outcome.state !== 'found') {
      screen.status = 'Outrange'
      return showAlert('定位失败，请检查网络设置')
    }
    position = outcome.position
    const phone = { lng: outcome.position.longitude, lat: outcome.position.latitude }
    Object.assign(screen, judge(phone, outlet, root.baiduMapScope))
    screen.markers = [{ ...outlet, label: outlet.name }, { ...phone, sign: 'me', onTop: true }]
    screen.circles = [{ ...outlet, radius: root.baiduMapScope }]
    screen.view = { ...phone, zoom: 14 }
  }

  Object.assign(screen, {
    isLocating: false,
    distance: undefined,
    status: 'Outrange',
    view: undefined,
    markers: [],
    circles: [],
    createMap,
    signSave: oneAtATime(async () => {
      const { status } = screen
      // Where the phone is decides which of the two sign-outs it will be.
      if (type === 'signOut' && screen.isLocating) return
      if (type === 'signIn' && status === 'Outrange') return showAlert(range.Outrange)
      hasSent = true
      if ((await save(status, position)) && isOpen()) screen.currentItemNavigator.popPage()
    }),
  } satisfies SignMap)

  onScopeDispose(() => hasSent && screen.signing.tried?.())
  void createMap()
  void getServiceTime()
}
