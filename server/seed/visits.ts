import { readFileSync } from 'node:fs'
import { settle } from '../signs.ts'
import type { Row } from '../store.ts'
import type { Seeder, World } from './world.ts'

/** The details of the steps, each a kind of `QZ_VIS_CONTENT` with its prompt. */
const STEPS: Record<string, [name: string, ...details: string[]]> = {
  front: ['门头照片', 'Photo:门头照片'],
  display: ['陈列检查', 'Check:主货架有我司产品', 'Check:价格标签齐全', 'Judge:冰柜是否正常制冷', 'Score:陈列整洁度,1,2,3,4,5'],
  shelf: ['排面与价格', 'Amount:排面数', 'Decimal:纯牛奶零售价', 'Photo:货架照片'],
  talk: ['客情记录', 'Text:接待人', 'LongText:店主反馈'],
  stock: ['仓库检查', 'Judge:是否先进先出', 'Amount:临期产品件数', 'Photo:仓库照片'],
  skills: ['拜访技能评分', 'Judge:是否按拜访步骤执行', 'Score:拜访准备,1,2,3,4,5', 'Score:沟通技巧,1,2,3,4,5'],
  advice: ['辅导记录', 'LongText:改进建议', 'Photo:现场照片'],
}

/** Requirement sets: type of visit, account type, channels, seconds a visit lasts at least, steps with '*' for those that must be done. */
const SETS: [id: string, visitType: string, acctType: string, terminalTypes: string[], limit: number, steps: string][] = [
  ['SET-SHOP', 'Visit', 'Store', [], 60, '*front *display talk'],
  ['SET-MARKET', 'Visit', 'Store', ['CS', 'MC'], 60, '*front *display shelf talk'],
  ['SET-KA', 'Visit', 'KAStore', [], 120, '*front *display *shelf stock talk'],
  ['SET-DEALER', 'Visit', 'Dealer', [], 0, '*stock talk'],
  ['SET-GUIDE', 'Guide', 'KAStore', [], 60, '*front *display shelf talk'],
  ['SET-COACH', 'Assistance', 'Store', [], 60, '*skills advice'],
  ['SET-COACH-KA', 'Assistance', 'KAStore', [], 60, '*skills advice'],
  ['SET-COACH-DEALER', 'Assistance', 'Dealer', [], 60, '*skills advice'],
]

const VALUES: Record<string, object> = {
  Check: { selected: 'Y' }, Judge: { judge: 'Y' }, Score: { mark: '4' }, Amount: { amount: 6 }, Decimal: { amount: 3.5 },
  Text: { text: '店主' }, LongText: { text: '周末走货较快，希望增加酸奶品项。' }, Photo: { photoFlag: 'Y' },
}

/** Where the demo's phones are: they can sign in at what lies near. */
const HERE = { lng: 118.7764, lat: 32.0723 }
const far = (row: Row) => Math.hypot(Number(row.lng) - HERE.lng, Number(row.lat) - HERE.lat)

const AHEAD = 9

interface Round {
  visitType: string
  postn: string
  /** Who looks after the accounts that are visited, where that is somebody else. */
  hosts?: string[]
  perDay: number
  /** The hour of the first visit. */
  from: number
}

const ROUNDS: Round[] = [
  ...['POS-NJ-11', 'POS-NJ-12', 'POS-NJ-21', 'POS-NJ-KA', 'POS-SZ-11'].map((postn) => ({ visitType: 'Visit', postn, perDay: 7, from: 9 })),
  { visitType: 'Guide', postn: 'POS-NJ-KA', perDay: 4, from: 17 },
  { visitType: 'Inspection', postn: 'POS-NJ', hosts: ['POS-NJ-11', 'POS-NJ-12'], perDay: 4, from: 10 },
  { visitType: 'Inspection', postn: 'POS-NJ-KA', perDay: 2, from: 12 },
]

/** The visits of a round on one day, still to be made. */
function planDay({ store, day, past }: World, offset: number, { visitType, postn, hosts = [postn], perDay, from }: Round) {
  const schedule = day(offset)
  const emp = store.find('emp', ({ postns }) => postns[0] === postn)!
  const accounts = store.list('account').filter((row) => hosts.includes(String(row.postnId)) && /Store$/.test(String(row.acctType)))
  const near = accounts.filter((row) => row.lng).sort((a, b) => far(a) - far(b))
  const unknown = accounts.filter((row) => !row.lng).slice(0, 1)
  const first = Math.abs(offset) * perDay
  const planned = offset === 0 ? [...near.slice(0, perDay), ...unknown] : Array.from({ length: perDay }, (_, i) => near[(first + i) % near.length]!)
  const prefix = visitType === 'Visit' ? 'V' : `V${visitType.charAt(0)}`
  return planned.map((account, number) => {
    const hour = String(from + number).padStart(2, '0')
    const visit = store.put('visit', {
      id: `${prefix}-${postn}-${schedule}-${number}`, acctId: account.id, postnId: postn, orgId: store.get('postn', postn)!.orgId, createdBy: emp.id,
      created: past(7, '18:00'),
      visitType, visitDec: '', isTemp: 'N', status: 'notVisit', setId: '', schedule,
      startDt: `${schedule} ${hour}:00:00`, endDt: `${schedule} ${hour}:40:00`,
    })
    return { visit, account, number }
  })
}

/** An old data file still has visits to make: days that nobody has planned yet are planned now. */
export function planAhead(world: World): void {
  const planned = new Set(world.store.list('visit').filter(({ isTemp }) => isTemp === 'N').map(({ schedule }) => schedule))
  for (let offset = 0; offset <= AHEAD; offset++) {
    if (!planned.has(world.day(offset))) for (const round of ROUNDS) planDay(world, offset, round)
  }
}

export const visits: Seeder = (world) => {
  const { store, day, past, between } = world
  const details: Row[] = []
  for (const [headId, [, ...rows]] of Object.entries(STEPS)) {
    rows.forEach((text, seq) => {
      const [content, prompt] = text.split(':')
      details.push(store.put('visitStepDetail', { id: `${headId}-${seq}`, headId, content, prompt, seq }))
    })
  }
  for (const [id, visitType, acctType, terminalTypes, limitTimeLength, steps] of SETS) {
    store.put('visitSet', {
      id, visitType, acctType, terminalTypes, limitTimeLength, salesCenter: 'NormalSalesCenter',
      steps: steps.split(' ').map((name) => {
        const stepId = name.replace('*', '')
        return { id: `${id}-${stepId}`, stepId, stepName: STEPS[stepId]![0], requiredFlag: name.startsWith('*') ? 'Y' : 'N' }
      }),
    })
  }
  const photo = readFileSync(new URL('../assets/shopfront.jpg', import.meta.url))

  /** Signs have no seconds. Soon after midnight the visits of today are short. */
  const signedAt = (schedule: string, minute: number) => {
    const at = schedule === day(0) ? Math.min(Math.max(minute, 0), minutesToday) : minute
    return `${schedule} ${[Math.floor(at / 60), at % 60].map((part) => String(part).padStart(2, '0')).join(':')}`
  }

  /** What a visit leaves behind that began at this minute of the day and ended inside the radius or not. */
  function carryOut(visit: Row, account: Row, minutes: number, status: 'Inrange' | 'Outrange') {
    const { id: visitId, createdBy: userId, postnId, orgId } = visit
    const schedule = String(visit.schedule)
    const owner = { postnId, orgId, createdBy: userId, created: `${signedAt(schedule, minutes)}:00` }
    // Audits go by what is asked of the visits that they check.
    const setType = visit.visitType === 'Guide' ? 'Guide' : 'Visit'
    const set = SETS.filter(([, visitType, type, channels]) =>
      visitType === setType && type === account.acctType && (!channels.length || channels.includes(String(account.terminalType)))).at(-1)!
    const setId = set[0]
    for (const [signType, type, comments, at, inRange] of [
      ['signIn', 'visit sign', '拜访签到', minutes, 'Inrange'],
      ['signOut', 'visit sign out', '拜访签退', minutes + 25, status],
    ] as const) {
      const signId = `${visitId}-${signType}`
      const { province, city, district, address, lng: longitude, lat: latitude } = account
      store.put('attendance', {
        id: signId, ...owner, userId, type, status: inRange, comments, signDate: signedAt(schedule, at), province, city, district, address, longitude, latitude,
      })
      store.put('visitSign', { id: `VS-${signId}`, ...owner, visitId, signId, signType, setId, assistId: '' })
    }
    for (const name of set[5].split(' ').filter((step) => step.startsWith('*'))) {
      const stepId = name.slice(1)
      for (const detail of details.filter(({ headId }) => headId === stepId)) {
        const id = `${visitId}-${detail.id}`
        store.put('visitData', {
          id, ...owner, visitId, visitSetId: setId, visitStepId: `${setId}-${stepId}`, visitStepDetailId: detail.id, stepType: detail.content,
          ...VALUES[String(detail.content)],
        })
        if (detail.content !== 'Photo') continue
        const url = `seed/${id}.jpg`
        store.putFile(url, photo)
        // Of the first visit of a day there are more than a list shows at once.
        for (const shot of String(visitId).endsWith('-0') ? [1, 2, 3, 4] : [1]) {
          store.put('image', { id: `IMG-${id}-${shot}`, ...owner, module: 'visitExecuteDetail', parentid: id, url })
        }
      }
    }
    settle(store, { visitId })
  }

  // The end of today, as far as it has come.
  const [, hours, minutes] = past(0, '23:59').split(/[ :]/).map(Number) as [number, number, number]
  const minutesToday = hours * 60 + minutes
  for (let offset = -4; offset <= AHEAD; offset++) {
    for (const round of ROUNDS) {
      for (const { visit, account, number } of planDay(world, offset, round)) {
        // Today one visit is done and one has failed; the rest lies ahead. Of earlier audits the last is still to be made.
        const isLate = round.visitType === 'Inspection' && number === round.perDay - 1
        const isDone = offset < 0 ? !isLate : offset === 0 && number < 2
        const start = offset < 0 ? (round.from + number) * 60 + between(0, 15) : minutesToday - 90 + number * 40
        if (isDone) carryOut(visit, account, start, number === 1 ? 'Outrange' : 'Inrange')
      }
    }
  }

  // One store in five may not order directly, one in ten that may has no delivery line.
  store.list('account').filter((row) => row.acctType === 'KAStore').forEach((account, at) => {
    store.put('account', { ...account, xattr15: at % 5 ? 'Y' : 'N' })
    const { distributorErpAddrId } = account
    if (at % 10 !== 9) store.put('logisticsLine', { id: `LL-${account.id}`, distributorErpAddrId, lineName: `${String(account.district)}配送线` })
  })
}
