import type { Seeder } from './world.ts'

/** Days ago, time, subject, text, and whether it came from the customer. */
const MAILS = [
  [0, '00:10', '周五早餐奶加单', '<p>您好，周五活动请加送<b>20箱</b>纯牛奶，送到后门收货处。</p><p>谢谢！</p>', true],
  [1, '16:42', 'Re: 低温奶报价', '<p>附件为最新报价，有效期至月底：</p><ul><li>鲜牛奶 950ml</li><li>希腊酸奶 205g</li></ul>', false],
  [3, '09:15', '低温奶报价', '<p>请提供低温奶的团购报价。</p>', true],
  [400, '11:30', '年度供货协议', '<p>协议扫描件已收到，原件请于本周寄出。</p>', true],
] as const

/** What was written to and fro with the customers of those who don't look after shops. */
export const emails: Seeder = ({ store, past }) => {
  for (const { id: accntId, firstName, createdBy, contactName1 } of store.list('account').filter(({ acctType }) => acctType === '普通客户')) {
    const employee = `${String(store.get('emp', createdBy)?.login).toLowerCase()}@qingzhu.example`
    const customer = `office@${String(accntId).toLowerCase()}.example`
    for (const [ago, time, subject, content, comes] of [...MAILS].reverse()) {
      store.put('email', {
        id: `EM-${accntId}-${ago}`, accntId, subject, content, sendDate: past(ago, time), contactsName: contactName1, empContact: firstName,
        fromAddr: comes ? customer : employee, toAddr: comes ? employee : customer, type: comes ? 'In' : 'Out',
        priority: ago ? 'Normal' : 'High', hasAttach: ago === 1 ? '是' : '否',
      })
    }
  }
}
