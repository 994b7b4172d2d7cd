import { root } from '@/app/state'
import { isEmpty } from '@/app/helpers'
import { gotoLoginPage, gotoMainPage, showLoginPage } from '@/app/navigate'
import { ask } from '@/platform/dialogs'
import { getItem, readJson, setItem } from '@/platform/storage'

/** An entry of the user's menu, as the server sends it at sign-in. */
export interface MenuItem {
  name: string
  code: string
  /** The page it opens. */
  path: string
  /** "menu2" is the offline variant of the "menu" item with the same code. */
  type: 'fun' | 'report' | 'homeReport' | 'mobileCarPin' | 'menu' | 'menu2'
  display: 'Y' | 'N'
  menuSource: string
  icon?: string
  iconColor?: string
  orderNum: number | string
  securityMenuList?: { name: string; securityMode: string; orderNum: number | string }[]
}

type Flag = 'Y' | 'N'

/** The signed-in user. Everything comes from the server; what it leaves out is absent. */
export interface User {
  id: string
  login: string
  name: string
  postn_id: string
  postn_name: string
  org_id: string
  org_name: string
  org_type?: string
  orgLevel?: string
  orgLevelNum?: string
  parentOrgId?: string
  parentOrgName?: string
  marketingCenter?: string
  marketingCenterType?: 'NormalSalesCenter' | 'FreshSalesCenter'
  region?: string
  area?: string
  postnType?: string
  positionType?: string
  systemrole?: string
  appId?: string
  corpid?: string
  /** "OUTER_EMP" is a dealer-side user. */
  emp_type?: string
  acctId?: string
  acctName?: string
  addrId?: string
  priceListId?: string
  salePriceListId?: string
  dmsSecurityMoudle?: string
  hidePriceFlag?: Flag
  baiduMapScope?: string | number | null
  scanCardFlag?: Flag
  qixinbaoFlag?: Flag
  isFirstLogin?: Flag
  isCorvel?: Flag
  orgLng?: string
  orgLat?: string
  acctLng?: string
  acctLat?: string
  visitFreshMinTime?: string | number
  visitNormalMinTime?: string | number
  attr1?: string
  zipFlag?: Flag
  zipSaveRate?: string | number
  list: MenuItem[]
}

export type Scope = 'my' | 'subOrg' | 'all'

declare module '@/app/state' {
  interface Shared {
    user: User
    /** How far the user's role sees. */
    ROLE_LEVEL: Scope
    /** The scope that the home reports ask for. */
    reportSecurity: Scope
    showScanButton: boolean
    showQixinbaoButton: boolean
    /** Sign-in radius in metres. */
    baiduMapScope: number
  }
}

const ROLE_SCOPES: Record<string, Scope> = {
  SalesMan: 'my',
  ServiceMan: 'my',
  SalesManager: 'subOrg',
  ServiceManager: 'subOrg',
  Boss: 'all',
  Sys: 'all',
}

/** Loads the signed-in user. Without one it answers false and the login page comes up. */
export function loadUser(): boolean {
  if (getItem('Quor_signed_out')) {
    showLoginPage()
    return false
  }
  const text = getItem('Quor_User_json_string')
  if (!text) {
    gotoLoginPage()
    return false
  }
  try {
    useUser(JSON.parse(text) as User)
    return true
  } catch {
    // Nothing is drawn yet that could show a dialog of the app's own.
    alert('ROLE_LEVEL is error')
    gotoLoginPage()
    return false
  }
}

let isReopening = false

/**
 * False once another tab has signed its user out, or signed in another one or another position: this page must neither
 * send nor store anything any more, since it would happen in their name. It then opens anew.
 */
export function isStillSignedIn(): boolean {
  const stored = readJson<User>('Quor_User_json_string', Boolean)
  // Without a record the user has cleared the storage himself, and works on with what the page holds.
  const isSame = !stored || (stored.login === root.user.login && stored.postn_id === root.user.postn_id)
  if (isSame && !getItem('Quor_signed_out')) return true
  if (!isReopening) {
    isReopening = true
    const message = '登录用户已在其他页面切换，本页面将重新打开'
    void ask({ title: '提示', message, buttons: ['确定'] }).then(gotoMainPage)
  }
  return false
}

/** A sign-in has had no answer, or one that came too late: whose session it is now only a new one can tell. */
export const doubtSession = (): void => void setItem('Quor_session_in_doubt', 'Y')

/** Makes the record the signed-in user, with all that follows from his role and his flags. */
export function useUser(user: User): void {
  const scope = ROLE_SCOPES[user.systemrole ?? '']
  Object.assign(root, {
    user: { ...user, list: user.list ?? [] },
    ROLE_LEVEL: scope ?? 'my',
    reportSecurity: scope ?? 'all',
    showScanButton: user.scanCardFlag === 'Y',
    showQixinbaoButton: user.qixinbaoFlag === 'Y',
    baiduMapScope: signRadius(user.baiduMapScope),
  })
}

function signRadius(value: User['baiduMapScope']): number {
  const radius = Number(value)
  return isEmpty(value) && value !== 0 ? 1000 : Number.isFinite(radius) ? radius : 1000
}
