import { showAlert } from '@/app/alert'
import { root, stillOpen } from '@/app/state'
import { placeOfRow, type MapMarker, type MapView, type Place } from '@/platform/places'
import { runAction } from '@/services/action'
import { addressAt } from '@/services/geocoder'
import { http } from '@/services/http'
import { askPosition } from '@/services/position'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'

/** The place of an organisation: the approved one, and the one last proposed. */
interface OrgPosition {
  orgPstAppStatus?: '' | 'New' | 'Approvaling' | 'Approvaled' | 'Reject'
  orgLng?: number | string
  orgLat?: number | string
  orgTempLng?: number | string
  orgTempLat?: number | string
  orgAddress?: string
}

export interface SystemMap {
  /** False until the organisation's position is known: nothing can be proposed before. */
  isLoaded: boolean
  hasFailed: boolean
  orgPstAppStatus: string
  organisation: Place | undefined
  orgAddress: string
  phone: Place | undefined
  currentAddress: string
  view: MapView | undefined
  markers: MapMarker[]
  load(): Promise<void>
  getCurrentPosition(): Promise<void>
  saveLocation(): Promise<void>
}

const isSame = (a: Place, b: Place | undefined) => a.lng === b?.lng && a.lat === b.lat

/** Proposes the phone's position as that of the user's organisation. */
export async function systemMapController(screen: SystemMap, back: () => void): Promise<void> {
  Object.assign(screen, {
    isLoaded: false, hasFailed: false, orgPstAppStatus: '', organisation: undefined, orgAddress: '',
    phone: undefined, currentAddress: '', view: undefined, markers: [],
  })

  const isOpen = stillOpen()

  const draw = () => {
    const { phone, organisation } = screen
    screen.markers = [
      ...(organisation ? [{ ...organisation, label: '组织位置' }] : []),
      ...(phone ? [{ ...phone, sign: 'me' as const, label: '当前位置' }] : []),
    ]
    const centre = organisation ?? phone
    if (centre) screen.view = { ...centre, zoom: 14 }
  }

  screen.getCurrentPosition = async () => {
    const position = await askPosition('定位失败，请检查网络设置')
    if (!position) return
    const { longitude, latitude, addr } = position
    screen.phone = { lng: longitude, lat: latitude }
    screen.currentAddress = addr
    draw()
  }

  screen.saveLocation = async () => {
    const { orgPstAppStatus, phone, organisation, currentAddress } = screen
    if (orgPstAppStatus === 'Approvaling') return showAlert('审批中，无法提交')
    if (!phone) return showAlert('请重新定位')
    if (isSame(phone, organisation)) {
      if (orgPstAppStatus === 'Approvaled') return showAlert('当前组织位置相同，无法提交')
      if (orgPstAppStatus === 'Reject') return showAlert('当前位置已被拒绝过，请重新定位')
    }
    const { org_id, postn_id } = root.user
    const stored = await runAction({
      method: 'GET',
      path: '/mobile/user/orgTempPosUp',
      about: org_id,
      body: { orgTempLng: phone.lng, orgTempLat: phone.lat, orgPstAppStatus: 'New', orgAddress: currentAddress, org_id },
      refused: () => '提交失败',
      failed: '提交失败',
    })
    if (!stored) return
    const submitted = await runAction({
      method: 'GET',
      path: '/mobile/user/createOrgPositionApproval',
      about: org_id,
      body: { subStrUrl: 'common/orgSubmit', recordId: org_id, postnId: postn_id },
      done: '提交成功',
      refused: '提交失败:',
      failed: '提交失败',
    })
    if (submitted && isOpen()) back()
  }

  screen.load = async () => {
    const position = await storedPosition()
    screen.hasFailed = !position
    if (!position) return
    const { orgPstAppStatus = '', orgLng, orgLat, orgTempLng, orgTempLat, orgAddress } = position
    const place = orgPstAppStatus === 'Approvaled' ? { lng: orgLng, lat: orgLat } : { lng: orgTempLng, lat: orgTempLat }
    const organisation = placeOfRow(place)
    Object.assign(screen, { isLoaded: true, orgPstAppStatus, organisation, orgAddress: orgAddress ?? '' })
    draw()
    if (organisation && !orgAddress) {
      void addressAt(organisation).then((address) => (screen.orgAddress = address?.addr ?? ''))
    }
    await screen.getCurrentPosition()
  }
  await screen.load()
}

async function storedPosition(): Promise<OrgPosition | undefined> {
  showWaitModal()
  try {
    const reply = await http.get<OrgPosition | null>('/mobile/user/queryCurrentOrgPosition', { org_id: root.user.org_id })
    // An organisation without a place has no record of one.
    if (reply.success) return reply.result ?? {}
    console.info(reply.message)
  } catch (failure) {
    console.info(failure)
  } finally {
    hideWaitModal()
  }
  return undefined
}
