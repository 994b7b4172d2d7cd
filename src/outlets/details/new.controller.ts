import { isEmpty } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, type PageData } from '@/app/state'
import { passes } from '@/forms/checks'
import { runAction } from '@/services/action'
import type { Account } from '@/services/account'
import { getId } from '@/services/ids'
import { openAccountMap } from '@/services/position'
import type { DotList } from '../dot.controller'
import { followChanges, formChecks, type Outlet, type OutletKind } from './account'

/** What tells new outlets and new KA stores apart. */
const KINDS = {
  Store: { title: '新建网点', map: '进入地图界面', path: '/qz/accounts/insertDot', refused: '保存失败:', accessType: 'Dealstone' },
  KAStore: {
    title: '新建KA网点', map: '点击进入地图界面', path: '/qz/kaAccounts/insertKAStore', refused: '数据异常，保存失败!:', accessType: 'directly',
  },
}

/** The place on the map that an outlet is made from. */
export interface FromPlace {
  dotItem: Account
}

export interface NewAccount extends Pick<DotList, 'backToList'>, Partial<Pick<DotList, 'dotAddressInfo'>>, Partial<PageData<FromPlace>> {
  title: string
  dotItem: Outlet
  currentItemNavigator: PageStack
  /** Label of the button that leads to the position. */
  mapText: string
  /** An account that comes from a place has its position already. */
  hasPlace: boolean
  getLocation(): void
  /** Also called by the position screen, once the position is taken. */
  saveNewDot(): Promise<void>
}

export function newAccountController(screen: NewAccount, kind: OutletKind): void {
  const { title, map, path, refused, accessType } = KINDS[kind]
  const place = screen.pageData?.dotItem
  const stack = createStack()

  async function saveNewDot() {
    const checks = [...formChecks(kind), { wrong: ({ locateAddr }: Outlet) => isEmpty(locateAddr), text: '该网点无定位，请先获取网点定位' }]
    if (!passes(screen.dotItem, checks)) return
    const saved = await runAction({ path, body: screen.dotItem, done: '保存成功!', refused, failed: '系统错误！' })
    if (!saved) return
    // A list of another area would not have it.
    if (screen.dotAddressInfo) screen.dotAddressInfo.province = ''
    // Takes the form away with all that lies on it.
    screen.backToList()
  }

  Object.assign(screen, {
    title,
    mapText: map,
    hasPlace: Boolean(place),
    currentItemNavigator: stack,
    dotItem: { ...freshAccount(kind, accessType), ...(place && placed(place)) },
    getLocation: () => passes(screen.dotItem, formChecks(kind)) && openAccountMap(screen.dotItem, stack),
    saveNewDot,
  } satisfies Partial<NewAccount>)
  followChanges(screen.dotItem)
}

function freshAccount(acctType: OutletKind, accessType: string) {
  const { id, name, postn_id: postnId, org_id: orgId, org_name: orgName } = root.user
  return {
    // Kept for every attempt to save.
    id: getId(), acctCode: '', acctName: '', dataOperationType: 'new', isNew: true, acctType, acctStatus: 'NEW', accessType, sellType: 'distributor',
    asnesFlag: 'N', acctLevel: '', priceListId: '', country: '中国',
    orgId, orgName, empId: id, createdBy: id, firstName: name, primaryPostnEmpName: name, postnId,
    tempLng: '', tempLat: '', tempLocateAddr: '', locateAddr: '',
  }
}

/** What a new outlet takes over from its place on the map. */
function placed({ id, acctName, province, city, district, address, lng, lat }: Account) {
  return {
    acctSource: 'BaiDu', dotBaiDuId: id, acctName, province, city, district, address,
    lng, lat, tempLng: lng, tempLat: lat, tempLocateAddr: address, locateAddr: address,
  }
}
