/*
 * Runs the location screen against a fake server and checks what it draws, says, sends and leaves
 * in the account record. Each test builds its state with show(), which puts an account, a page
 * stack and the phone's position into root before the controller reads them. The account that
 * show() returns is the one held in root, while the screen works on its own copy, so looking at
 * both tells a mere proposal from a change of the record. Messages collect in said() in the order
 * they appear.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Account } from '@/services/account'
import type { PlaceOpener } from '@/services/position'
import { locate, ok, open, refused, said, server, settled } from '@/test.kit'
import { locationController, type AccountPlace } from './location.controller'

/**
 * The phone's position uses the names tempLng and tempLat, so it can be laid over an account's
 * pending fields as it is; only its locateAddr is renamed on the way.
 */
const HERE = { tempLng: 118.5, tempLat: 32.5, locateAddr: '中山北路' }
/**
 * An account at work with an approved place and nothing pending. Its latitude is a string, '32.1',
 * and the first test expects the number 32.1 in the view.
 */
const OUTLET: Account = {
  id: 'A1', mainAddrId: 'ADDR-1', acctType: 'Store', acctName: '好邻居', acctStatus: 'Y', province: '江苏省', city: '南京市', district: '鼓楼区',
  address: '湖南路1号', lng: 118.7, lat: '32.1', locateAddr: '湖南路', tempLng: '', tempLat: '',
}

let backToList = 0
let saveNewDot = 0
function show(changes: Partial<Account> = {}, here: object = HERE) {
  const account = { ...OUTLET, ...changes }
  const stack = createStack()
  stack.pushPath('html/map/location.baidu.maps')
  Object.assign(root, { currentSelectAccntItem: account, mapNavigator: stack, myLocationInfo: { ...here } })
  const screen = open<AccountPlace & PlaceOpener>(locationController, { backToList: () => backToList++, saveNewDot: () => saveNewDot++ })
  return { screen, account: root.currentSelectAccntItem, stack }
}
const texts = (screen: AccountPlace) => screen.actions().map(({ text }) => text)
const labels = (screen: AccountPlace) => screen.lines().map(({ label, text }) => label + text)

beforeEach(() => {
  // The counters belong to the module, so without this reset a test that expects one call would
  // also count those of earlier tests.
  backToList = saveNewDot = 0
  ROOT.IP = 'https://crm.example'
})

test('the map looks at the approved place, else at the pending one, else at the phone', () => {
  const centre = (changes: Partial<Account>) => show(changes).screen.view
  const none = { lng: '', lat: '' }
  expect(centre({ tempLng: 1, tempLat: 2 })).toMatchObject({ lng: 118.7, lat: 32.1, zoom: 15 })
  expect(centre({ ...none, tempLng: 1, tempLat: 2 })).toMatchObject({ lng: 1, lat: 2 })
  expect(centre(none)).toMatchObject({ lng: 118.5, lat: 32.5 })
})

test('a pending position locks the screen', async () => {
  const { screen } = show({ tempLng: 118.71, tempLat: 32.11, tempLocateAddr: '湖南路东侧' })
  expect(said()).toEqual(['当前位置信息正在审批'])
  expect(labels(screen)).toEqual(['网点已有定位：湖南路', '网点最新定位：湖南路东侧', '我的位置：中山北路'])
  expect(texts(screen)).toEqual([])
  screen.resetLocation()
  // A pending place fills the temporary fields, so saveLocation passes its check for an empty
  // position and stops at the lock instead.
  await screen.saveLocation()
  expect(said().slice(1)).toEqual(['定位正在审批中！', '定位正在审批中！'])
  expect(server.sent).toEqual([])
})

test.each([
  ['Store', 'acctAddr'],
  ['Dealer', 'acctAddr'],
  ['KA', 'kaAcctAddr'],
  ['KAStore', 'kaAcctAddr'],
] as const)('%s: the phone\'s position is proposed to %s, and the list comes back', async (acctType, family) => {
  server.answers.updatePosition = ok()
  const { screen, account } = show({ acctType, lng: '', lat: '', locateAddr: '' })
  expect(texts(screen)).toEqual(['获取定位', '提交'])
  // Nothing has been taken yet, so this attempt must send nothing: further down exactly one
  // request is expected.
  await screen.saveLocation()
  // Fills locateAddr in the screen's copy, which turns the first button from 获取定位 into 重新定位.
  screen.getLocation('get')
  expect(texts(screen)).toEqual(['重新定位', '提交'])
  await screen.saveLocation()
  expect(said()).toEqual(['请先获取网点最新定位', '已获取当前网点最新位置', '提交成功'])
  expect(server.sentTo('updatePosition')).toEqual([{
    tempLng: 118.5, tempLat: 32.5, tempLocateAddr: '中山北路', lng: 118.5, lat: 32.5, locateAddr: '中山北路',
    province: '江苏省', city: '南京市', district: '鼓楼区', addr: '湖南路1号', id: 'ADDR-1', acctId: 'A1', acctStatus: 'Y',
  }])
  expect(server.urls.at(-1)).toBe(`https://crm.example/qz/${family}/updatePosition`)
  expect(backToList).toBe(1)
  // The detail below would send what was never approved.
  expect(account.tempLng).toBe('')
})

test('a refused or lost proposal stays on the screen; going back leaves the record as it was', async () => {
  const { screen, account, stack } = show()
  const before = { ...account }
  // Fills only the temporary fields, so the approved address keeps its own line beside the new
  // one.
  screen.resetLocation()
  expect(labels(screen)).toEqual(['网点已有定位：湖南路', '网点最新定位：中山北路', '我的位置：中山北路'])
  // No answer is set for updatePosition yet, so this attempt ends as failed, the next one as
  // refused. Neither may set addrFlag, or the second would stop at the lock without reaching the
  // server.
  await screen.saveLocation()
  server.answers.updatePosition = refused('没有权限')
  await screen.saveLocation()
  expect(said()).toEqual(['提交异常', '提交失败：没有权限'])
  expect([backToList, texts(screen).length]).toEqual([0, 2])
  screen.back()
  expect(account).toEqual(before)
  expect(stack.pages).toHaveLength(0)
})

test.each([['INACTIVE', '该网点已申请停用'], ['N', '该网点是无效网点']])('%s: nothing is proposed', async (acctStatus, text) => {
  // The account has no temporary position either, so hearing the status text alone shows that the
  // status is checked first.
  await show({ acctStatus }).screen.saveLocation()
  expect(said()).toEqual([text])
})

test.each([
  [{ positionType: 'POSTN_SALESMAN' }, '该网点已定位，重新定位则需要通过后台审批后才能生效', false],
  [{ positionType: '业务主管' }, '是否重新定位', false],
  [{ dmsSecurityMoudle: 'Dealer' }, '是否重新定位', true],
])('%o is asked "%s"', (user, question, disabled) => {
  Object.assign(root.user, user)
  // OUTLET has an approved address, so the first button is the one that replaces it. The user must
  // be set before actions() is called, since it reads root.user at that moment.
  expect(show().screen.actions()[0]).toMatchObject({ text: '重新定位', question, disabled })
})

test('a new account takes the position at once, and loses it when the user goes back', () => {
  const { screen, account } = show({ isNew: true, lng: '', lat: '', locateAddr: '', tempLocateAddr: '' })
  screen.getLocation('get')
  expect(account).toMatchObject({ tempLng: 118.5, tempLat: 32.5, tempLocateAddr: '中山北路', locateAddr: '中山北路' })
  expect(screen.actions()).toMatchObject([{ text: '重新定位', question: '该网点已定位，是否需要重新定位' }, { text: '提交' }])
  screen.actions()[1]!.run()
  expect([saveNewDot, server.sent.length]).toEqual([1, 0])
  screen.back()
  expect(account).toMatchObject({ tempLng: '', tempLat: '', tempLocateAddr: '', locateAddr: '' })
})

test('without a position nothing is taken; a later one is', async () => {
  vi.stubGlobal('isSecureContext', false)
  // The phone's position is empty here, yet the screen can open because the account's approved
  // place supplies the view.
  const { screen } = show({}, {})
  screen.resetLocation()
  await screen.getCurrentLocation()
  expect(said()).toEqual(['请先定位当前位置', '获取位置信息失败'])
  locate({ lng: 118.6, lat: 32.6 })
  await screen.getCurrentLocation()
  await settled()
  screen.resetLocation()
  // The address expected for this position is its coordinates, written with six decimals.
  expect(screen.locationInfo).toMatchObject({ tempLng: 118.6, tempLat: 32.6, tempLocateAddr: '118.600000,32.600000' })
})
