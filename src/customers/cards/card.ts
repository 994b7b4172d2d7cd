import { root } from '@/app/state'
import type { Card } from '@/photos/cardScan'
import type { PhoneContact } from '@/platform/contacts'

/** What could not be read stands there as "(null)". */
export const read = (text: string | undefined): string => (text === undefined || text === '(null)' ? '' : text)

export const nameOf = ({ lastName, firstName }: Card): string => lastName + firstName

/** Of several numbers and mails the last one counts, of several companies the first. */
function partsOf(card: Card) {
  const last = (items: { itemInfo: string }[]) => read(items.at(-1)?.itemInfo)
  const { company, jobtitle } = card.companys[0] ?? {}
  return {
    name: nameOf(card),
    company: read(company),
    position: read(jobtitle),
    work: last(card.phones.filter(({ itemLabel }) => itemLabel === 'WORK')),
    mobilePhone: last(card.phones.filter(({ itemLabel }) => itemLabel !== 'WORK')),
    email: last(card.emails),
  }
}

/** A contact as the card tells it. */
export function personOf(card: Card) {
  const { name: contactsName, work: fixedPhone, mobilePhone, email, position } = partsOf(card)
  return { contactsName, fixedPhone, mobilePhone, email, position, isEffective: 'Y', comments: '来自名片扫描' }
}

/** A customer, with the contact. */
export const customerOf = (card: Card) => ({
  ...personOf(card), accntName: partsOf(card).company, address: read(card.addresses[0]?.street), acctType: '普通客户', acctStatus: '正常',
})

export function bankCustomerOf(card: Card) {
  const { id: createdBy, org_id: orgId, postn_id: postnId } = root.user
  const { name: acctName, work: telephone, ...parts } = partsOf(card)
  return { ...parts, acctName, telephone, dataOperationType: 'new', createdBy, orgId, postnId }
}

/** The entry for the phone's own address book. */
export function entryOf(card: Card): PhoneContact {
  const joined = (texts: string[]) => texts.map((text) => read(text) && `${read(text)}   `).join('')
  const entries = (items: { type: string; value: string }[]) => items.filter(({ value }) => read(value))
  const work = (texts: string[]) => entries(texts.map((value) => ({ type: 'work', value })))
  return {
    name: nameOf(card),
    organization: { name: joined(card.companys.map(({ company }) => company)), title: joined(card.companys.map(({ jobtitle }) => jobtitle)) },
    phones: entries(card.phones.map(({ itemInfo: value, itemLabel }) => ({ type: itemLabel === 'WORK' ? 'WORK' : 'mobile', value }))),
    emails: work(card.emails.map(({ itemInfo }) => itemInfo)),
    addresses: work(card.addresses.map(({ street }) => street)),
    urls: work(card.url.map(({ itemInfo }) => itemInfo)),
  }
}
