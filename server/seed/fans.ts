/*
 * Stores a run of followers and, for the first two, a short exchange of messages. One loop does
 * both, since a fan's messages are tied to him by the same openId and dated from the day he was
 * last active.
 */
import type { Seeder } from './world.ts'

const NAMES = ['小满', '晨曦', '阿花的早餐铺', '南京老李', '牛奶控', '栖霞宝妈', '青柠', '一只橘猫', '跑步的陈叔', '云朵', '苏果店长老周', '木子']
const PLACES = ['江苏 南京', '江苏 苏州', '江苏 镇江', '安徽 合肥']

/** What followers ask, and what they are told; the last question still waits. */
const TALKS = [
  ['请问希腊酸奶在哪里能买到？', '您好，鼓楼和玄武的门店本周都已到货。', '好的，谢谢！'],
  ['团购鲜奶有优惠吗？', '满二十箱可享团购价，请留下您的电话。', '138开头的就是我的微信号，下午方便联系。'],
] as const

/** Who follows the firm on the messenger; some have left again. */
export const fans: Seeder = ({ store, between, pick, past, person, bulk }) => {
  const { id: crmUserId } = person('LINHUI')
  for (let number = 0; number < (bulk ? 5000 : 48); number++) {
    const id = `FAN-${String(number + 1).padStart(2, '0')}`
    const quiet = number < 12 ? between(0, 6) : between(7, 90)
    const wxOpenId = `o${id}`
    // Of 48 fans, numbers 18, 27, 36 and 45 have left; without the bound of 12, number 9 would
    // have left too.
    store.put('fan', {
      id, wxOpenId, accountName: `${NAMES[number % NAMES.length]}${number < NAMES.length ? '' : Math.ceil(number / NAMES.length)}`,
      face: `faces/${between(1, 4)}.svg`, lastActiveDate: past(quiet, '10:20'), mobilePhone1: `137${between(10_000_000, 99_999_999)}`,
      wxAddr: pick(PLACES), follows: number > 12 && number % 9 === 8 ? 'N' : 'Y', created: past(quiet + (number % 4 ? 30 : 0), '09:00'),
    })
    // Messages at odd positions are the firm's answers and carry crmUserId; for the others the
    // spread of 0 adds nothing.
    TALKS[number]?.forEach((msg, at) =>
      store.put('fanMessage', { id: `FM-${id}-${at + 1}`, openId: wxOpenId, msg, ...(at % 2 && { crmUserId }), created: past(quiet + 1, `1${at}:05`) }),
    )
  }
}
