/*
 * Lists the followers of the messenger account, counts them, and keeps the messages written to
 * them. All four routes use staffOnly, which refuses outside employees and otherwise yields true,
 * so it can serve as a list condition or as a plain statement. The CATEGORIES tests feed both the
 * list filter and the active count, which keeps the two in agreement.
 */
import { entry, isBlank } from '../../body.ts'
import type { Call } from '../../call.ts'
import { bare, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { save } from '../../saving.ts'
import type { Row } from '../../store.ts'

const DAY = 24 * 3600 * 1000
/**
 * Gives days with their fraction: 36 hours ago is 1.5. A missing or unreadable time gives NaN,
 * which is below no limit, so such a fan falls in neither category.
 */
const daysAgo = (text: unknown, { clock }: Call) => (clock.now().getTime() - new Date(String(text)).getTime()) / DAY

/** Of those who still follow: who wrote or read something lately, and who came lately. */
const CATEGORIES: Record<string, (fan: Row, call: Call) => boolean> = {
  // The limit itself is outside: 29.9 days counts as active, exactly 30 doesn't.
  active: (fan, call) => fan.follows === 'Y' && daysAgo(fan.lastActiveDate, call) < 30,
  newFollow: (fan, call) => fan.follows === 'Y' && daysAgo(fan.created, call) < 7,
}

/** Followers belong to the firm's account on the messenger; dealers have no part in it. */
const staffOnly = ({ user }: Call) => user.emp_type !== 'OUTER_EMP' || refuse('无权查看粉丝')

/**
 * The address is built from the host that the request was sent to, so pictures load under
 * whichever name the client reached the server.
 */
const face = (fan: Row | undefined, { request }: Call) => `http://${request.headers.host}/action/assets/${String(fan?.face)}`

export const fans: Family = (api) => {
  api.list('/mobile/Fans/queryByWeixin', {
    kind: 'fan',
    where: (_fan, call) => staffOnly(call),
    filters: { fansType: (fan, type, call) => entry(CATEGORIES, type)?.(fan, call) ?? true },
    search: ['accountName', 'mobilePhone1', 'wxAddr'],
    sort: '-lastActiveDate',
    // The first 16 characters of a time written as yyyy-mm-dd hh:mm:ss end at the minutes.
    map: (fan, call) => ({ ...fan, lastActiveDate: String(fan.lastActiveDate).slice(0, 16), wxHeadImgUrl: face(fan, call) }),
  })
  api.get('/mobile/Fans/subNum', (call) => {
    staffOnly(call)
    const all = call.store.list('fan')
    // The first ten characters are the day, compared as text with the start of created. Unlike
    // newFollow, todayNum also counts those who came today and have already left.
    const today = call.clock.text().slice(0, 10)
    return {
      allNum: all.length,
      subNum: all.filter(({ follows }) => follows === 'Y').length,
      todayNum: all.filter(({ created }) => String(created).startsWith(today)).length,
      activeNum: all.filter((fan) => CATEGORIES.active!(fan, call)).length,
    }
  })
  api.list('/mobile/Fans/queryCustomMsg', {
    kind: 'fanMessage',
    where: ({ openId }, call) => openId === call.params.openId && staffOnly(call),
    map: (message, call) => ({ ...message, wxHeadImgUrl: face(call.store.find('fan', ({ wxOpenId }) => wxOpenId === message.openId), call) }),
  })
  api.post('/mobile/Fans/sendCustomMsg', (call) => {
    staffOnly(call)
    const { id, openId, msg } = call.body
    // An openId that nobody has leaves fan undefined and gets the same answer as a follower who
    // has left.
    const fan = call.store.find('fan', ({ wxOpenId }) => wxOpenId === openId)
    // The messenger delivers nothing to those who have left.
    if (fan?.follows !== 'Y') return bare({ success: false, result: '该粉丝已取消关注，无法接收消息' })
    if (isBlank(msg)) return bare({ success: false, result: '消息内容不能为空' })
    // Only these fields are taken from the body, and the sender is the signed-in user, so other
    // fields in the request are not stored.
    return save({ id, openId, msg, crmUserId: call.user.id }, { kind: 'fanMessage' }, call)
  })
}
