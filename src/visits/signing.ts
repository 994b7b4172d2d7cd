import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import { getNowDateLongNoSS } from '@/app/helpers'
import { root } from '@/app/state'
import type { Signing } from '@/onsite/sign.controller'
import { deviceUUID } from '@/platform/device'
import { placeOfRow } from '@/platform/places'
import { runAction } from '@/services/action'
import { http, type Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import type { OpenVisit, VisitSign } from './records'
import { ENDS } from './rules'

const RANGES: Record<Signing['type'], Signing['range']> = {
  signIn: { Inrange: '在打卡区域范围内，可以打卡', Outrange: '不在打卡区域范围内，不可以打卡' },
  signOut: { Inrange: '当前位置处于签退范围内，请放心签退', Outrange: '当前位置处于签退范围外，请谨慎签退' },
}

/** A sign of a visit. Its records keep their ids, so that a repeated tap stores nothing twice. */
export function signingOf(screen: OpenVisit, type: Signing['type']): Signing {
  const { kind, visitData: visit } = screen
  const { titles, comments, row, asked: askKind, update, ...texts } = kind.sign
  const assistId = kind.assistId(screen)
  const attendanceId = getId()
  const visitSignId = getId()

  async function firstVisitSignFlag(): Promise<string> {
    const query = http.get<never, Envelope & { total: number }>('/mobile/attendance/queryFirstSignForVisit', { signDate: visit.schedule })
    const reply = await query.catch(() => undefined)
    return reply?.success ? (reply.total > 0 ? 'N' : 'Y') : ''
  }

  /** The visit's sign-out of before, or none; an answer of `undefined` means that nobody knows. */
  async function earlierSignOut(): Promise<VisitSign | null | undefined> {
    const params = { visitId: visit.id, signType: 'signOut', ...(assistId && { assistId }) }
    const reply = await http.get<VisitSign[] | null>('/qz/visitExecuteSteps/queryVisitSign', params).catch(() => undefined)
    return reply?.success ? (reply.result?.[0] ?? null) : undefined
  }

  const asked = type === 'signIn' ? { firstFlag: firstVisitSignFlag() } : { earlier: earlierSignOut() }
  const noted = askKind?.(screen, type)

  const save: Signing['save'] = async (status, position) => {
    const signDate = getNowDateLongNoSS()
    showWaitModal()
    const firstFlag = (await asked.firstFlag) ?? ''
    let earlier = await asked.earlier
    if (type === 'signOut' && earlier === undefined) {
      // Without it a second sign-out would stand beside the first.
      earlier = await earlierSignOut()
      if (earlier !== undefined) asked.earlier = Promise.resolve(earlier)
    }
    hideWaitModal()
    if (type === 'signOut' && earlier === undefined) {
      showAlert('签退失败，请联系管理员')
      return false
    }

    const signId = earlier?.signId ?? attendanceId
    const { latitude = '', longitude = '', addr = '', country = '', province = '', city = '', district = '' } = position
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
    if (!attendance) return false

    const schedule = kind.newDay?.(screen)
    const common = { token: deviceUUID(), ...(schedule !== undefined && { schedule }) }
    const step = type === 'signIn' ? 'signIn' : earlier ? 'repeatedSignOut' : 'firstSignOut'
    const times = type === 'signIn' ? { signInTime: signDate } : { signStatus: status, signOutTime: signDate }
    const { done, refused, failed } = texts[step]
    const signed = await runAction({
      ...(step === 'repeatedSignOut'
        ? { path: '/qz/visitRecords/updateVisitStatus', body: { ...common, ...update(screen, status, signDate) } }
        : {
            path: '/qz/visitExecuteSteps/insertVisitSign',
            body: { id: visitSignId, ...common, visitId: visit.id, signId, signType: type, assistId, ...times, ...row(screen), ...(await noted) },
          }),
      about: visitSignId,
      refused,
      failed,
    })
    if (!signed) return false

    showAlert(typeof done === 'string' ? done : done[status])
    kind.move(screen, type === 'signIn' ? 'visitting' : ENDS[status])
    if (schedule) visit.schedule = schedule
    const { visitStepList: set } = screen
    if (set) Object.assign(set, type === 'signIn' ? { signInTime: signDate } : { signOutTime: signDate, signOutStatus: status })
    return true
  }

  const { lng, lat } = placeOfRow({ lng: visit.longitude, lat: visit.latitude })!
  return { type, title: titles[type], outlet: { lng, lat, name: visit.dotName }, range: RANGES[type], save, tried: () => emit('stepDataSubmit') }
}
