/*
 * Runs list screens with status tabs against a stubbed server and compares the filters in the
 * latest request after each step. The steps of a table share one screen, so a row starts from the
 * state the row before it left, and their order matters. One table covers a list whose searches
 * keep the day filter, the other a list where a search ends it; the last test lets the statuses
 * arrive late.
 */
import { expect, test } from 'vitest'
import { emit } from '@/app/events'
import { root } from '@/app/state'
import type { MenuItem } from '@/services/auth'
import type { Lov } from '@/services/lov'
import { pageInfo, type PageInfo } from '@/services/page'
import { ok, open, server, settled } from '@/test.kit'
import { StatusListController, type StatusListScreen } from './statusList'

interface Orders extends StatusListScreen {
  orders: PageInfo<object>
  order: object
}

test('a month can stay while it is searched, until the next tab or view; some statuses have no tab', () => {
  root.lov = { STATUS: [{ val: 'New', name: '新建' }, { val: 'Closed', name: '已完成' }] as Lov[] }
  root.currentMenu = { name: '对账', securityMenuList: [{ name: '我的', securityMode: 'my' }] } as MenuItem
  server.answers.orders = ok([])
  const screen = open((screen: Orders) => {
    screen.orders = pageInfo('/orders', { status: '', month: '' })
    StatusListController(screen, {
      currentDataVar: 'orders', currentItemDataVar: 'order', currentsearchModel: 'orderList', ItemPagePath: 'html/dot/dot.item.main',
      lovType: 'STATUS', statusParam: 'status', hiddenStatuses: ['New'], dayParam: 'month', dayText: (day) => day.slice(0, 7), searchKeepsDay: true,
    })
  })
  // `New` is hidden, so tab 1 is `Closed` here, while in the next test that is tab 2.
  expect(screen.PxaHeaderTabItem).toEqual(['全部', '已完成'])
  const search = (searchText: string) => emit('runsearch', { model: 'orderList', searchText })
  // The day is sent as `2024-05`, the first seven characters of `2024-05-06`. Choosing it clears
  // the search text, the search for 城东 then leaves it standing, and the change of view resets it
  // while the status stays.
  const steps: [step: () => void, status: string, month: string, searchText: string][] = [
    [() => screen.PxaHeaderTabSelectOne(1), 'Closed', '', ''],
    [() => search('城西'), 'Closed', '', '城西'],
    [() => screen.narrowToDay('2024-05-06'), 'Closed', '2024-05', ''],
    [() => search('城东'), 'Closed', '2024-05', '城东'],
    [() => emit('headertabselect', { topmode: 'orderList', topvalue: '我的' }), 'Closed', '', ''],
    [() => screen.narrowToDay('2024-06-06'), 'Closed', '2024-06', ''],
    [() => screen.PxaHeaderTabSelectOne(0), '', '', ''],
  ]
  for (const [step, status, month, searchText] of steps) {
    step()
    // The filters are the second element of the recorded request; `toMatchObject` lets it carry
    // further parameters.
    expect(server.sent.at(-1)![1]).toMatchObject({ status, month, searchText })
  }
})

test('a tab keeps its status over searches and days, a day ends with the next tab, search or view', () => {
  root.lov = { STATUS: [{ val: 'New', name: '新建' }, { val: 'Closed', name: '已完成' }] as Lov[] }
  // No view is chosen at first, and the requests then carry the mode of the first one, `subOrg`.
  const views = [{ name: '下属', securityMode: 'subOrg' }, { name: '我的', securityMode: 'my' }]
  root.currentMenu = { name: '订单', securityMenuList: views } as MenuItem
  server.answers.orders = ok([])
  const screen = open((screen: Orders) => {
    screen.orders = pageInfo('/orders', { status: '', day: '' })
    StatusListController(screen, {
      currentDataVar: 'orders', currentItemDataVar: 'order', currentsearchModel: 'orderList', ItemPagePath: 'html/dot/dot.item.main',
      lovType: 'STATUS', statusParam: 'status', dayParam: 'day',
    })
    // Loads the list once, so that the empty first step below has a request to check.
    screen.initData()
  })
  // Choosing the same day twice keeps it, so it does not work as a toggle. Without
  // `searchKeepsDay` the search for 城西 drops the day, and the next day in turn drops the search
  // text.
  const steps: [step: () => void, status: string, day: string, searchText: string, security: string][] = [
    [() => {}, '', '', '', 'subOrg'],
    [() => screen.PxaHeaderTabSelectOne(2), 'Closed', '', '', 'subOrg'],
    [() => screen.narrowToDay('2024-05-06'), 'Closed', '2024-05-06', '', 'subOrg'],
    [() => screen.narrowToDay('2024-05-06'), 'Closed', '2024-05-06', '', 'subOrg'],
    [() => emit('runsearch', { model: 'orderList', searchText: '城西' }), 'Closed', '', '城西', 'subOrg'],
    [() => screen.narrowToDay('2024-05-07'), 'Closed', '2024-05-07', '', 'subOrg'],
    [() => emit('headertabselect', { topmode: 'orderList', topvalue: '我的' }), 'Closed', '', '', 'my'],
    [() => screen.narrowToDay('2024-05-07'), 'Closed', '2024-05-07', '', 'my'],
    [() => screen.PxaHeaderTabSelectOne(0), '', '', '', 'my'],
  ]
  for (const [step, status, day, searchText, security] of steps) {
    step()
    expect(server.sent.at(-1)![1]).toMatchObject({ status, day, searchText, security })
  }
})

test('the statuses are asked for where they did not come when the app was started', async () => {
  root.lov = {}
  root.currentMenu = { name: '订单' } as MenuItem
  Object.assign(server.answers, { orders: ok([]), queryAll: ok([{ type: 'STATUS', val: 'New', name: '新建' }]) })
  const screen = open((screen: Orders) => {
    screen.orders = pageInfo('/orders', { status: '', day: '' })
    StatusListController(screen, {
      currentDataVar: 'orders', currentItemDataVar: 'order', currentsearchModel: 'orderList', ItemPagePath: 'html/dot/dot.item.main',
      lovType: 'STATUS', statusParam: 'status', dayParam: 'day',
    })
  })
  // Before the reply is in, the tabs hold just the entry for all; the effect that builds them runs
  // again once `root.lov` has the statuses.
  expect(screen.PxaHeaderTabItem).toEqual(['全部'])
  await settled()
  expect(screen.PxaHeaderTabItem).toEqual(['全部', '新建'])
})
