import { createHash } from 'node:crypto'
import { isUnderReview, submitForApproval } from '../approvals.ts'
import { bare, beside, refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import { page } from '../selection.ts'
import { positionsOf } from '../session.ts'
import type { Store } from '../store.ts'

/** What a signed-in user asks and changes about himself, his position and his organisation. */
export const session: Family = (api) => {
  api.get('/mobile/user/getServiceTime', ({ clock }) => clock.now().toISOString())

  api.get('/mobile/user/getSignature', ({ params }) =>
    beside({ signature: createHash('sha1').update(`${params.wx_og_id}&${params.jsUrl}`).digest('hex') }),
  )

  api.slow('/mobile/system/modifyPassword', async ({ user, body, passwords, sessions, request }) => {
    const { oldPassword, newPassword, checkPassword } = body
    const changed = String(newPassword)
    const isRight = (password: string) => passwords.check(user.login, password, request.ip)
    if (!(await isRight(String(oldPassword)))) {
      // Sent again after a lost answer: who knows the one in force learns nothing by it.
      if (changed === checkPassword && (await isRight(changed))) return
      refuse('原密码不正确')
    }
    if (changed !== checkPassword) refuse('两次密码不一致!')
    if (!/^(?=.*[a-z])(?=.*\d).{8,16}$/i.test(changed)) refuse('密码长度8-16位，必须包括数字和字母！')
    await passwords.change(user.id, changed)
    // Whoever knew the old one is out. This session the client ends itself, once the user has read that it worked.
    sessions.closeOthers(request.headers.cookie)
  })

  api.get('/mobile/postn/queryPostn', (call) => {
    const { store, user } = call
    const postns = positionsOf(store.get('emp', user.id)).map((id) => {
      const { postnName, orgId } = store.get('postn', id)!
      return { id, postnId: id, postnName, orgId, orgName: store.get('org', orgId)?.name }
    })
    return page(postns, {}, call)
  })

  api.post('/mobile/postn/changeLoginPostn', ({ store, user, body, sessions, request }) => {
    const postnId = String(body.postnId)
    if (!positionsOf(store.get('emp', user.id)).includes(postnId)) refuse('您没有该职位')
    return sessions.switchPosition(request.headers.cookie, postnId)
  })

  api.get('/mobile/postn/treelist', ({ store }) => bare(branch(store, '')[0]))

  api.get('/mobile/user/queryCurrentOrgPosition', (call) => {
    const { store, user, params } = call
    const org = store.get('org', isUnderReview(String(params.org_id), call) ? params.org_id : user.org_id)
    return { ...org, org_name: org?.name }
  })

  api.get('/mobile/user/orgTempPosUp', ({ store, user, params }) => {
    if (store.get('org', user.org_id)?.orgPstAppStatus === 'Approvaling') refuse('审批中，无法提交')
    const { orgTempLng, orgTempLat, orgAddress } = params
    if (!Number(orgTempLng) || !Number(orgTempLat)) refuse('请重新定位')
    store.update('org', user.org_id, { orgTempLng, orgTempLat, orgAddress, orgPstAppStatus: 'New' })
  })

  api.get('/mobile/user/createOrgPositionApproval', (call) => {
    const { store, user } = call
    const org = store.get('org', user.org_id)
    if (org?.orgPstAppStatus !== 'New') return refuse('没有待提交的位置')
    store.transaction(() => {
      submitForApproval('organisation', `组织定位：${String(org.name)}`, org.id, call)
      store.update('org', org.id, { orgPstAppStatus: 'Approvaling' })
    })
  })
}

interface Branch {
  fstName: string
  postnName: unknown
  children: Branch[]
}

/** The positions below one, each with the person who fills it. */
function branch(store: Store, parentId: string): Branch[] {
  return store
    .list('postn')
    .filter((postn) => postn.parentId === parentId)
    .map(({ id, postnName }) => ({
      fstName: String(store.find('emp', (emp) => positionsOf(emp).includes(id))?.name ?? ''),
      postnName,
      children: branch(store, id),
    }))
}
