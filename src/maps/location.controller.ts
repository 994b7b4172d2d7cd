/*
 * Lets the user compare an account's approved, pending and current phone positions on a map and
 * submit the phone's as the new one. Taking a position changes a deep copy of the account, and
 * draw() rebuilds the markers from that copy and root.myLocationInfo, so it has to follow each
 * change of either. For an account at work, saveLocation sends the proposal to the server; for a
 * new one, getLocation writes the position into the opened record and saveNewDot takes over.
 */
import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { deepCopy, isEmpty } from '@/app/helpers'
import { root } from '@/app/state'
import { placeOfRow, type MapCircle, type MapMarker, type MapView, type Place } from '@/platform/places'
import type { Action } from '@/forms/actions'
import type { Account } from '@/services/account'
import { runAction } from '@/services/action'
import { askPosition, phonePlace, type PlaceOpener } from '@/services/position'

export interface AccountPlace {
  /** The account as this screen has changed it. */
  locationInfo: Account
  /** A proposed position waits for approval: until then there is no other. */
  addrFlag: boolean
  view: MapView
  markers: MapMarker[]
  circles: MapCircle[]
  /** The positions that are known, with their addresses. */
  lines(): { label: string; text: string | undefined }[]
  actions(): Action[]
  /** Takes the phone's position for an account that has none, or for a new one. */
  getLocation(kind: 'get' | 'again'): void
  /** Takes it in place of the approved one. */
  resetLocation(): void
  /**
   * Renews the phone's position and moves the view there; the account stays unchanged until a
   * position is taken.
   */
  getCurrentLocation(): Promise<void>
  saveLocation(): Promise<void>
  back(): void
}

/**
 * Renames the temporary fields so that placeOfRow can judge them like approved ones. It serves the
 * phone too, whose position is kept under the same names.
 */
const pendingPlace = ({ tempLng: lng, tempLat: lat }: Partial<Account>): Place | undefined => placeOfRow({ lng, lat })

const ZOOM = 15
const SUBMIT = '确定是否提交定位？'
/**
 * The same four fields that getLocation writes into a new record, emptied again by back().
 */
const NO_POSITION = { tempLng: '', tempLat: '', tempLocateAddr: '', locateAddr: '' }

/** Shows where an account lies, and proposes the phone's position for it. A new account takes it over at once. */
export function locationController(screen: AccountPlace & PlaceOpener): void {
  const { currentSelectAccntItem: opened, mapNavigator } = root
  const path = /^KA/.test(opened.acctType) ? '/qz/kaAcctAddr/updatePosition' : '/qz/acctAddr/updatePosition'
  // Changes go to this copy, so leaving the screen without approval has nothing to undo in the
  // record of an account at work.
  screen.locationInfo = deepCopy(opened)
  const account = screen.locationInfo
  // A function, because getCurrentLocation replaces root.myLocationInfo and a stored place would
  // go stale.
  const phone = () => pendingPlace(root.myLocationInfo)

  const draw = () => {
    const [approved, pending, here] = [placeOfRow(account), pendingPlace(account), phone()]
    screen.circles = here ? [{ ...here, radius: 100 }] : []
    screen.markers = [
      ...(here ? [{ ...here, sign: 'me' as const }] : []),
      ...(approved ? [{ ...approved, label: account.acctName }] : []),
      ...(pending ? [{ ...pending, sign: 'chosen' as const, onTop: true }] : []),
    ]
  }
  /** The phone's position becomes the proposed one. Without it the user is told to locate first. */
  const take = () => {
    const here = phone()
    if (!here) return showAlert('请先定位当前位置')
    // The phone's address goes into tempLocateAddr. Assigned under its own name, it would
    // overwrite the approved address, which resetLocation must leave standing.
    const { locateAddr: tempLocateAddr, ...position } = root.myLocationInfo
    Object.assign(account, position, { tempLocateAddr })
    screen.view = { ...here }
    draw()
    return tempLocateAddr
  }

  // Decided once, before anything is taken here. Worked out again after take(), it would be true
  // for the user's own proposal and saveLocation would refuse to send it.
  screen.addrFlag = pendingPlace(account) !== undefined
  if (screen.addrFlag) showAlert('当前位置信息正在审批')
  // Approved comes before pending, pending before phone: with 118.7/32.1 approved and 1/2 pending,
  // the map opens at 118.7/32.1. Later views carry no zoom.
  screen.view = { ...(placeOfRow(account) ?? pendingPlace(account) ?? phone()!), zoom: ZOOM }
  draw()

  screen.getLocation = (kind) => {
    const locateAddr = take()
    if (!locateAddr) return
    // With an address here, actionsAtWork offers 重新定位 from now on, and the same address is sent as
    // locateAddr.
    account.locateAddr = locateAddr
    // The new record is saved by its own screen; one at work learns its position from the server alone.
    const { tempLng, tempLat, tempLocateAddr } = account
    if (opened.isNew) Object.assign(opened, { tempLng, tempLat, tempLocateAddr, locateAddr })
    if (kind === 'get') showAlert('已获取当前网点最新位置')
  }
  screen.resetLocation = () => {
    if (screen.addrFlag) return showAlert('定位正在审批中！')
    take()
  }
  screen.getCurrentLocation = async () => {
    const position = await askPosition('获取位置信息失败')
    if (!position) return
    // Must come before the next two steps, as both phone() and draw() read the position from root.
    root.myLocationInfo = phonePlace(position)
    screen.view = { ...phone()! }
    draw()
  }
  screen.saveLocation = async () => {
    const { acctStatus, tempLng, tempLat, tempLocateAddr, province, city, district, address: addr, locateAddr, mainAddrId, id } = account
    if (acctStatus === 'INACTIVE') return showAlert('该网点已申请停用')
    if (acctStatus === 'N') return showAlert('该网点是无效网点')
    // Stands before the lock, which a pending position still reaches because its temporary fields
    // are filled.
    if (isEmpty(tempLng) && isEmpty(tempLat)) return showAlert('请先获取网点最新定位')
    if (screen.addrFlag) return showAlert('定位正在审批中！')
    // The new position is sent twice: 118.5/32.5 goes out as tempLng/tempLat and as lng/lat. The
    // id is that of the address, while acctId names the account.
    const saved = await runAction({
      path: ROOT.IP + path,
      body: {
        tempLng, tempLat, tempLocateAddr, province, city, lng: tempLng, lat: tempLat, district, addr, locateAddr,
        id: mainAddrId, acctId: id, acctStatus,
      },
      done: '提交成功',
      refused: '提交失败：',
      failed: '提交异常',
    })
    // After a refusal or failure the screen stays open with the position still taken, so the user
    // can submit again.
    if (!saved) return
    if (screen.backToList) screen.backToList()
    else mapNavigator.popPage()
  }
  // A line is kept for its place, not its text: an address without usable coordinates is left out.
  screen.lines = () => {
    const { myLocationInfo: here } = root
    return [
      { label: '网点已有定位：', text: account.locateAddr, place: placeOfRow(account) },
      { label: '网点最新定位：', text: account.tempLocateAddr, place: pendingPlace(account) },
      { label: '我的位置：', text: here.locateAddr, place: pendingPlace(here) },
    ].filter(({ place }) => place)
  }
  // New accounts are tested first, so addrFlag does not take their buttons away. The two lists are
  // constants defined below, so actions() can only be called once the controller has run past
  // them.
  screen.actions = () => (opened.isNew ? actionsOfNew() : screen.addrFlag ? [] : actionsAtWork())
  // Chooses by tempLocateAddr, whereas an account at work goes by locateAddr.
  const actionsOfNew = (): Action[] => [
    isEmpty(account.tempLocateAddr)
      ? { text: '获取定位', run: () => screen.getLocation('get') }
      : { text: '重新定位', question: '该网点已定位，是否需要重新定位', run: () => screen.getLocation('again') },
    { text: '提交', question: SUBMIT, run: () => screen.saveNewDot?.() },
  ]
  const actionsAtWork = (): Action[] => {
    const { positionType, dmsSecurityMoudle } = root.user
    const disabled = dmsSecurityMoudle === 'Dealer' || dmsSecurityMoudle === 'my'
    const question = positionType === 'POSTN_SALESMAN' ? '该网点已定位，重新定位则需要通过后台审批后才能生效' : '是否重新定位'
    return [
      isEmpty(account.locateAddr)
        ? { text: '获取定位', disabled, run: () => screen.getLocation('get') }
        : { text: '重新定位', question, disabled, run: screen.resetLocation },
      { text: '提交', question: SUBMIT, disabled, run: screen.saveLocation },
    ]
  }
  // Only a new record was written to while the screen was open, so only that one is emptied.
  screen.back = () => {
    if (opened.isNew) Object.assign(opened, NO_POSITION)
    mapNavigator.popPage()
  }
}
