import { expect, test } from 'vitest'
import { ROOT } from '@/app/config'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import { valueOf } from '@/forms/row'
import { locate, ok, open, refused, said, server, settled } from '@/test.kit'
import type { Dealer } from './dealer'
import { dealerDetailController, type DealerDetail } from './detail.controller'
import { dealerListController, type DealerList } from './list.controller'
import { targetRows } from './target'
import type { Target } from './tabs'
import { variants, type VariantName } from './variants'

const dealer = (id: string) => ({ id, acctName: `经销商${id}`, acctType: 'Dealer' }) as Dealer
const list = (name: VariantName) => open<DealerList>((screen) => dealerListController(screen, variants[name]))
const detail = (name: VariantName, given: Partial<DealerDetail>) => open<DealerDetail>((screen) => dealerDetailController(screen, variants[name]), given)
const show = (screen: DealerDetail, name: string) => screen.PxaItemTabInfo.find((tab) => tab.name === name)!.initFunction!()

test.each<[VariantName, acctType: string, family: string, item: string]>([
  ['sales', 'Dealer', '/qz/accounts/', 'html/dealer1/dealer1.item.main'],
  ['dealer', 'Dealer', '/qz/accounts/', 'html/DMS/dealer1/dealer1.item.main'],
  ['ka', 'KA', '/qz/kaAccounts/', 'html/kaDealer/kaDealer.item.main'],
])('%s: a row opens once it was read whole, and the way back shows the list anew', async (name, acctType, family, item) => {
  Object.assign(server.answers, { queryAllAcctPage: ok([dealer('D1')]), queryById: refused('已停用') })
  const screen = list(name)
  const { currentNavigator: stack } = screen
  emit('runsearch', { model: 'dealer1List', searchText: '金' })
  await settled()
  screen.gotoItemPage(stack, dealer('D1'))
  await settled()
  expect([said(), stack.pages]).toEqual([['请求失败：已停用'], []])
  server.answers.queryById = ok({ ...dealer('D1'), priceListName: '价目表' })
  screen.gotoItemPage(stack, dealer('D1'))
  await settled()
  expect([screen.dealer1Item?.priceListName, stack.pages.map(({ path }) => path)]).toEqual(['价目表', [item]])
  screen.backToList()
  expect(stack.pages).toEqual([])
  await settled()
  expect(server.sentTo('queryAllAcctPage').map(({ searchText }) => searchText)).toEqual(['', '金', ''])
  expect(server.sentTo('queryAllAcctPage').at(-1)).toMatchObject({ acctType, security: 'my' })
  expect(server.urls.every((url) => url.includes(family))).toBe(true)
})

test("a dealer's people see their own company in every tab, whichever row they tapped", async () => {
  root.user.acctId = 'OWN'
  Object.assign(server.answers, { queryById: ok(dealer('OWN')), queryByExamplePage: ok([]) })
  const screen = detail('dealer', { security: 'my', dealer1Item: dealer('D1') })
  show(screen, '基本信息')
  await settled()
  show(screen, '库存信息')
  await settled()
  expect([screen.dealer1Item!.id, server.sentTo('queryById'), server.sentTo('queryByExamplePage')[0]]).toMatchObject(['OWN', [{ id: 'OWN' }], { acctId: 'OWN' }])
})

test('without a list below, nothing is asked before there is a company', () => {
  const screen = detail('dealer', {})
  show(screen, '地址信息')
  expect([screen.ItemPageIsReadOnly, server.sent]).toEqual([true, []])
})

test('only the own scope clears the read-only look, and a tab begins anew at every visit', async () => {
  expect(['my', 'subOrg'].map((security) => detail('sales', { security, dealer1Item: dealer('D1') }).ItemPageIsReadOnly)).toEqual([false, true])
  const screen = detail('ka', { security: 'my', dealer1Item: dealer('K1') })
  server.answers.queryAllAcctPage = ok([{ id: 'S1', pageSize: 1 }])
  show(screen, '网点列表')
  await settled()
  screen.lists['dot.list']!.more()
  await settled()
  expect(screen.lists['dot.list']!.list.list).toHaveLength(2)
  show(screen, '网点列表')
  await settled()
  expect(screen.lists['dot.list']!.list.list).toHaveLength(1)
  expect(server.sentTo('queryAllAcctPage')).toMatchObject([{ acctType: 'KAStore', acctParentId: 'K1', currentCount: 0 }, { currentCount: 1 }, { currentCount: 0 }])
})

test('the place of a dealer opens with that of the phone', async () => {
  const screen = detail('sales', { security: 'subOrg', dealer1Item: dealer('D1') })
  ROOT.CLIENT_TYPE = 'web'
  locate({ lng: 118, lat: 32 })
  screen.getLocation()
  await settled()
  expect(screen.currentItemNavigator.pages).toMatchObject([{ path: 'html/map/location.baidu.maps', data: { acctItem: { id: 'D1' } } }])
  expect(root.myLocationInfo).toMatchObject({ tempLng: 118, tempLat: 32 })
})

test.each([['销量目标', [90, 45]], ['网点目标', [20, 5]]])('%s shows its own figures', (targetType, figures) => {
  const target: Target = { targetType, saleTargetNumber: 90, saleAchievement: 45, storeTargetNumber: 20, storeAchievement: 5 }
  const shown = targetRows.flatMap((row) =>
    ('kind' in row && row.kind === 'show' && /^目标(数量|达成)/.test(row.label) ? [row.as?.(target) ?? valueOf(row, target)] : []))
  expect(shown).toEqual(figures)
})
