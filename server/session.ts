import { randomBytes } from 'node:crypto'
import { orgsAbove, type User } from './scope.ts'
import { menuOf } from './seed/menus.ts'
import type { Row, Store } from './store.ts'

const COOKIE = 'FIELD_SESSION'

/** Who is signed in. Sessions end with the process; the client then signs in again by itself. */
export class Sessions {
  /** The status by which the client learns that its session has ended. */
  expiredStatus = 220
  private readonly users = new Map<string, { empId: string; postnId: string }>()

  constructor(private readonly store: Store) {}

  /** Opens a session; answers the cookie and the user record. */
  open(empId: string, postnId: string): { cookie: string; user: User } {
    const token = randomBytes(24).toString('base64url')
    this.users.set(token, { empId, postnId })
    return { cookie: `${COOKIE}=${token}; Path=/; HttpOnly; SameSite=Strict`, user: userRecord(this.store, empId, postnId) }
  }

  /** The user of a request, or none when his session has ended. */
  user(cookies: string | undefined): User | undefined {
    const open = this.users.get(tokenIn(cookies))
    return open && userRecord(this.store, open.empId, open.postnId)
  }

  switchPosition(cookies: string | undefined, postnId: string): User | undefined {
    const open = this.users.get(tokenIn(cookies))
    if (open) open.postnId = postnId
    return this.user(cookies)
  }

  close(cookies: string | undefined): void {
    this.users.delete(tokenIn(cookies))
  }

  /** Ends the other sessions of the user whose this one is. */
  closeOthers(cookies: string | undefined): void {
    const own = tokenIn(cookies)
    const empId = this.users.get(own)?.empId
    for (const [token, open] of this.users) if (token !== own && open.empId === empId) this.users.delete(token)
  }

  expireAll(status: number): void {
    this.expiredStatus = status
    this.users.clear()
  }
}

const tokenIn = (cookies = '') => new RegExp(`(?:^|; *)${COOKIE}=([^;]+)`).exec(cookies)?.[1] ?? ''

/** The positions an employee may work in; the first is his main one. */
export const positionsOf = (emp: Row | undefined) => (emp?.postns ?? []) as string[]

/** The record of the login reply: the person, his position, its organisation and his menu. */
export function userRecord(store: Store, empId: string, postnId: string): User {
  const { password: _, postns: _postns, menu, ...emp } = store.get('emp', empId)!
  const postn = store.get('postn', postnId)!
  const org = store.get('org', postn.orgId)!
  const dealer = store.get('account', emp.acctId)
  const chain = orgsAbove(store, org.id)
  const above = chain[1]
  const named = (type: string) => chain.find((at) => at.type === type)?.name ?? ''
  return {
    ...emp,
    corpid: 'QZ',
    postn_id: postn.id,
    postn_name: postn.postnName,
    postnType: postn.postnType,
    positionType: postn.positionType,
    systemrole: String(postn.systemrole),
    org_id: org.id,
    org_name: org.name,
    org_type: org.type,
    orgLevel: org.level,
    orgLevelNum: org.levelNum,
    parentOrgId: above?.id ?? '',
    parentOrgName: above?.name ?? '',
    // Dealers have a code of their own here, the firm's people the name of their centre.
    marketingCenter: emp.marketingCenter ?? named('Marketing Center'),
    marketingCenterType: 'NormalSalesCenter',
    region: named('District'),
    area: named('Region'),
    acctName: dealer?.acctName,
    acctLng: dealer?.lng,
    acctLat: dealer?.lat,
    orgLng: org.orgLng,
    orgLat: org.orgLat,
    hidePriceFlag: 'N',
    baiduMapScope: 1000,
    visitNormalMinTime: 60,
    visitFreshMinTime: 60,
    scanCardFlag: 'Y',
    qixinbaoFlag: ['crm', 'partner'].includes(String(menu)) ? 'Y' : 'N',
    zipFlag: 'Y',
    zipSaveRate: 60,
    list: menuOf(String(menu)),
  }
}
