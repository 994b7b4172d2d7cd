/*
 * Adds people, conversation notes and scanned business cards around the accounts of type "普通客户".
 * The customer's main contact is marked as the one who decides, and three more contacts point to
 * it as their parent; then come the notes. Cards are written separately for two logins and belong
 * to no customer. The customer accounts must be in the store before this runs.
 */
import type { Seeder } from './world.ts'

const POSITIONS = ['采购', '财务', '食堂管理员']
const SURNAMES = [...'张许曹严华金魏陶姜戚谢邹喻柏水窦章云苏潘葛奚范彭郎鲁韦昌马苗']
const NAMES = ['会芳', '国强', '丽华', '志远', '晓燕', '建军', '雪梅']
const NOTES = ['电话沟通了供货周期，对方希望每周二、周五送货', '已送样品六箱，下周回访口味反馈', '采购负责人出差，约好月底再谈价格']

/** A card as it comes from the scanner, drawn in place of its photo. */
function card(lastName: string, jobtitle: string, company: string, number: string): string {
  // The baseline y and font size are in the units of the 450 by 270 picture below.
  const text = (y: number, size: number, words: string) => `<text x="30" y="${y}" font-size="${size}" font-family="sans-serif" fill="#1f2b3a">${words}</text>`
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="450" height="270"><rect width="450" height="270" fill="#f7f4ec"/><rect width="450" height="14" fill="#2f6f5e"/>${text(80, 34, lastName)}${text(116, 18, jobtitle)}${text(190, 20, company)}${text(222, 18, number)}</svg>`
  // The card is stored as one JSON string, with the picture inside it as a data URL. Buffer
  // encodes the text as UTF-8, so the Chinese characters survive base64.
  return JSON.stringify({
    image: `data:image/svg+xml;base64,${Buffer.from(picture).toString('base64')}`,
    lastName, firstName: '', companys: [{ company, jobtitle }], phones: [{ itemInfo: number, itemLabel: 'CELL' }], emails: [],
    addresses: [{ street: '南京市建邺区江东中路222号' }], url: [],
  })
}

/** Further people at the customers, below the one who decides; what was talked about with them; and a card that nothing was made of yet. */
export const contacts: Seeder = ({ store, between, past, person }) => {
  for (const [at, customer] of store.list('account').filter(({ acctType }) => acctType === '普通客户').entries()) {
    const { id: acctId, acctName, postnId, orgId, createdBy } = customer
    const owner = { postnId, orgId, createdBy }
    const head = { parContactId: `CT-${acctId}`, parContactName: customer.fstContactName }
    // The main contact has the bare id CT-<account>; the further ones append -1 to -3 and so don't
    // collide with it.
    store.update('contact', `CT-${acctId}`, { position: '负责人', contactsType: 'Decision' })
    POSITIONS.forEach((position, number) => {
      // Counts on across customers. As 30 surnames and 7 given names share no divisor, a full name
      // comes back only after 210 people. Customer 2, position 1 gives 7: surname 7, given name 0.
      const nth = at * POSITIONS.length + number
      const contactsName = `${SURNAMES[nth % SURNAMES.length]}${NAMES[nth % NAMES.length]}`
      store.put('contact', {
        id: `CT-${acctId}-${number + 1}`, ...owner, ...head, acctId, acctName, contactsName, position, contactsType: number === 1 ? 'Finance' : 'Daily',
        mobilePhone: `138${between(10_000_000, 99_999_999)}`, isEffective: 'Y', created: past(between(10, 200), '10:30'),
      })
    })
    NOTES.forEach((description, number) => {
      // Notes lie nine days apart, the first being the latest, and each customer is shifted by a
      // day: customer 2, note 1 is 14 days old.
      const created = past(3 + at + number * 9, '15:20')
      store.put('flowUp', { id: `FU-${acctId}-${number + 1}`, type: 'accnt', accntId: acctId, description, dt: created.slice(0, 16), isWarm: 'N', ...owner, created })
    })
  }
  for (const login of ['LINHUI', 'ZHAOLEI']) {
    const created = past(2, '16:40')
    const { id: createdBy } = person(login)
    store.put('businessCard', { id: `BC-${createdBy}`, cardInfo: card('沈月琴', '行政经理', '南京奥体会展中心', '13951700266'), createdBy, created })
  }
}
