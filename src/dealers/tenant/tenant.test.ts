/*
 * Works the dealer list, the dealer screen and its deposit tab through their controllers, against
 * a server whose answers are set by name in `server.answers`. A test acts on a screen, waits with
 * `settled()` where work goes on afterwards, and then compares what was sent (`server.sentTo`),
 * what the user was told (`said`) and which pages are left. The dealer screen is opened with the
 * list as its third argument, so `dealerItem` and `dealerNavigator` set on the list are found on
 * it too. `root` is shared by the tests, so its fields are set again before each.
 */
import { beforeEach, expect, test } from 'vitest'
import { root } from '@/app/state'
import { ok, open, refused, said, server, settled } from '@/test.kit'
import type { TenantDealer } from './dealer'
import { depositController, type DepositTab } from './deposit.controller'
import { tenantDealerController, type TenantDealerDetail } from './detail.controller'
import { tenantDealersController, type TenantDealers } from './list.controller'

/**
 * Complete enough to be saved and submitted as it is, so a case that blanks one field fails for
 * that field.
 */
const DEALER: TenantDealer = {
  id: 'T1', acctType: 'DEALER1', acctStatus: 'Prospect', acctName: '玄武乳品', simName: '玄武', region: 'East', province: '江苏省', city: '南京市', district: '玄武区',
  town: '锁金村', acctAgencyName: '周德明', xAttr57: '3201', mobilePhone1: '137', fax: '025', xAttr61: '2025-01-01', contactId: 'C1',
}

beforeEach(() => {
  root.user.postnType = 'Regional Manager'
  root.contactItem = undefined
  server.answers.queryDealerList = ok([])
})

/** Without a dealer it is opened by "+". */
function detail(given: Partial<TenantDealer> | null = {}) {
  // `detail()` gives the whole DEALER, and `detail(null)` leaves the list's `dealerItem` alone.
  const list = open<TenantDealers>(tenantDealersController)
  if (given) list.dealerItem = { ...DEALER, ...given }
  // The page is pushed by hand so that a test can see it go: an empty `pages` afterwards means
  // that the screen was closed.
  list.dealerNavigator.pushPage('html/dealer/dealer.item.main')
  return open<TenantDealerDetail>(tenantDealerController, {}, list)
}

// The row comes with `subNum` '7'. A count that was answered replaces it, even by 0; one that was
// refused leaves '7' and tells the user nothing.
test.each([
  ['with its deposit', ok([{ id: 'P1', paidAmount: 5 }]), ok(null, { total: 3 }), { id: 'P1' }, 3],
  ['without a deposit', ok([]), ok(null, { total: 0 }), { dataOperationType: 'new', paidAmount: 0, type: 'Deposit Account' }, 0],
  ['although its stores cannot be counted', ok([]), refused(), { dataOperationType: 'new' }, '7'],
])('a dealer opens once for two taps, %s', async (_case, deposits, count, deposit, subNum) => {
  Object.assign(server.answers, { queryByExamplePage: deposits, querySubAccntCount: count })
  const screen = open<TenantDealers>(tenantDealersController)
  const row = { ...DEALER, subNum: '7' }
  screen.gotoItemPage(screen.dealerNavigator, row)
  // Lets one microtask pass, so that the second tap falls before `settled()` has waited for the
  // first. Two pages here would mean that both taps had opened the dealer.
  await Promise.resolve()
  screen.gotoItemPage(screen.dealerNavigator, row)
  await settled()
  expect([screen.dealerNavigator.pages.length, screen.dealerItem.subNum, said()]).toEqual([1, subNum, []])
  expect(screen.dealerCashDepositItem).toMatchObject(deposit)
})

// An empty answer starts a new deposit, so a refusal must not pass for one. Unlike the refused
// count above, it stops the opening and is told.
test('a deposit that cannot be read keeps the dealer closed', async () => {
  server.answers.queryByExamplePage = refused('无权查看')
  const screen = open<TenantDealers>(tenantDealersController)
  screen.gotoItemPage(screen.dealerNavigator, { ...DEALER })
  await settled()
  expect([screen.dealerNavigator.pages, said()]).toEqual([[], ['无权查看']])
})

// Only the first failing check speaks, so the order counts: the first case lacks the short name,
// the fax and the right position, yet hears of the name alone.
test.each<[given: Partial<TenantDealer>, postnType: string, text: string]>([
  [{ simName: '', fax: '' }, 'YWY', '请输入客户简称!'],
  [{ district: '' }, 'Regional Manager', '请选择省市区/县'],
  [{}, 'YWY', '您没有提交审核权限！'],
  [{ acctStatus: 'NORMAL' }, 'Regional Manager', '非潜在状态的经销商不能提交'],
])('%o is not submitted by a %s', async (given, postnType, text) => {
  root.user.postnType = postnType
  await detail(given).commit()
  expect([said(), server.sentTo('commitAccount')]).toEqual([[text], []])
})

// The state may be stored as the code or as its Chinese text, and both count as submittable.
test.each(['Prospect', '潜在'])('a dealer in the state %s is submitted with what was typed, and the list asks anew', async (acctStatus) => {
  server.answers.commitAccount = ok()
  const screen = detail({ acctStatus })
  // Changed after opening and not saved before, so the submission itself has to carry it.
  screen.dealerItem.fax = '026'
  await screen.commit()
  await settled()
  expect([said(), screen.dealerNavigator.pages, server.sentTo('queryDealerList').length]).toEqual([['提交成功!'], [], 2])
  expect(server.sentTo('commitAccount')).toMatchObject([{ id: 'T1', fax: '026' }])
})

// Three saves send two addresses: the first town, nothing for the same town again, then the
// changed town under the same id. What the server has accepted must be remembered although the
// dealer's own save failed.
test('a new dealer has one registered address, however often his save is refused', async () => {
  // Both records go through `upsert`, and `addrType` tells them apart: addresses are accepted, the
  // dealer is refused.
  Object.assign(server.answers, { upsert: (sent: object) => ('addrType' in sent ? ok() : refused('忙')) })
  const screen = detail(null)
  // The id exists before anything is saved, so the address can point to a dealer that the server
  // hasn't accepted yet.
  const { id } = screen.dealerItem
  expect(screen.dealerItem).toMatchObject({ acctCode: id, acctStatus: 'Prospect', country: '中国', orgId: 'O1', postnId: 'P1', dataOperationType: 'new' })
  // The id and the type stay those of the new record; copying T1 over them would break the
  // comparison with `id` below.
  const { id: _, acctType: _type, ...typed } = DEALER
  Object.assign(screen.dealerItem, typed)
  const addresses = () => server.sentTo('upsert').filter((sent) => 'addrType' in sent)
  for (const town of ['锁金村', '锁金村', '新街口']) {
    screen.dealerItem.town = town
    await screen.save()
    await settled()
  }
  expect(said()).toEqual(['保存失败:忙', '保存失败:忙', '保存失败:忙'])
  expect(addresses()).toMatchObject([{ acctId: id, addrType: '注册地址', isDefault: 'Y', town: '锁金村' }, { town: '新街口' }])
  expect(new Set(addresses().map((sent) => sent.id)).size).toBe(1)
})

// The contact replaces the stored head C1 only if it belongs to this dealer and is marked "Y"; the
// second and third case each break one of the two conditions.
test.each([
  ['T1', 'Y', 'C2'],
  ['T9', 'Y', 'C1'],
  ['T1', 'N', 'C1'],
])('a contact of %s marked "%s" leaves %s as the head', async (acctId, isLegalRepresent, contactId) => {
  server.answers.upsert = ok()
  const screen = detail()
  root.contactItem = { id: 'C2', acctId, isLegalRepresent }
  await screen.save()
  expect([server.sentTo('upsert')[0]!.contactId, screen.dealerNavigator.pages]).toEqual([contactId, []])
})

// Both values lie in `root` and would outlive the screen, so closing has to clear them, or the
// next dealer could meet them.
test('a mark on a contact ends with the dealer that it was made for', () => {
  const screen = detail()
  root.contactItem = { id: 'C2', acctId: 'T1', isLegalRepresent: 'Y' }
  expect(root.parentObject).toMatchObject({ id: 'T1' })
  screen.close()
  expect([root.contactItem, root.parentObject]).toEqual([undefined, undefined])
})

test('a dealer has one deposit account, and a new one after it was deleted', async () => {
  const screen = open<DepositTab>(depositController, { dealerItem: { ...DEALER }, dealerCashDepositItem: { dataOperationType: 'new', type: 'Deposit Account' } })
  // The account is still new, so there is nothing to delete on the server and no request may go
  // out.
  await screen.removeDeposit()
  expect(server.sent).toEqual([])
  // The first answer is lost.
  await screen.saveDeposit()
  Object.assign(server.answers, { upsert: ok(), deleteById: ok() })
  await screen.saveDeposit()
  const [first, second] = server.sentTo('upsert')
  // The server may have stored the account although its answer was lost. Repeating the same id
  // keeps the second save from adding another one.
  expect([first!.accntId, second!.id]).toEqual(['T1', first!.id])
  await screen.removeDeposit()
  await screen.saveDeposit()
  const third = server.sentTo('upsert')[2]!
  // The deleted id must not come back, while the type has to be filled in again for the new
  // account.
  expect([server.sentTo('deleteById'), third.type, third.id === first!.id]).toEqual([[{ id: first!.id }], 'Deposit Account', false])
  expect(said()).toEqual(['系统错误！', '保存成功!', '已删除', '保存成功!'])
})
