import { beforeEach, expect, test } from 'vitest'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { openDetail } from '@/records/openDetail'
import { pageInfo } from '@/services/page'
import { ok, open, said, server } from '@/test.kit'
import { tenantStoreController, type TenantStoreDetail } from './detail.controller'
import type { TenantStore } from './store'

const STORE: TenantStore = { id: 'S1', acctType: 'STORE', acctStatus: 'Application', acctParentId: 'T1', area: '60', mobilePhone1: '138', address: '湖南路' }

beforeEach(() => {
  root.user.postnType = 'Regional Manager'
  Object.assign(root, { initStoreCallback: undefined, otherModelToStoreNavigator: undefined, storeItem: undefined, parentObject: undefined })
  Object.assign(server.answers, { upsert: ok({ ...STORE, acctCode: 'M1' }), commitAccount: ok(STORE), deleteById: ok() })
})

/** A store opened from its list. */
function fromList(given: Partial<TenantStore> = {}) {
  const storeNavigator = createStack()
  storeNavigator.pushPage('html/store/store.item.main')
  const calls: string[] = []
  const storePageInfo = { ...pageInfo<TenantStore>(''), list: [{ ...STORE }, { ...STORE, id: 'S2' }], currentCount: 2, count: '2' }
  const screen = open<TenantStoreDetail>(tenantStoreController, {
    storeItem: { ...STORE, ...given }, storeNavigator, storePageInfo, initData: () => void calls.push('initData'),
  })
  return { screen, calls, pages: storeNavigator.pages }
}

test.each<[given: Partial<TenantStore>, postnType: string, text: string]>([
  [{ acctParentId: '', area: '' }, 'YWY', '请选择所属经销商!'],
  [{ mobilePhone1: '', address: '' }, 'YWY', '请输入手机号码!'],
  [{}, 'YWY', '您没有提交审核权限！'],
  [{ acctStatus: 'NORMAL' }, 'Regional Manager', '非申请状态的门店不能提交'],
])('%o is not submitted by a %s', async (given, postnType, text) => {
  root.user.postnType = postnType
  await fromList(given).screen.commit()
  expect([said(), server.sent]).toEqual([[text], []])
})

test('a store from the list goes back to it: asked anew after a submission alone, and shorter after a deletion', async () => {
  const results = []
  for (const deed of ['save', 'commit', 'remove'] as const) {
    const { screen, calls, pages } = fromList()
    await screen[deed]()
    results.push([calls.length, pages.length, screen.storePageInfo.list.length])
  }
  expect(results).toEqual([[0, 0, 2], [1, 0, 2], [0, 0, 1]])
  expect(said()).toEqual(['保存成功!', '提交成功!', '已删除'])
})

test.each(['save', 'commit', 'remove'] as const)('whoever opened a store for his own record hears of its %s once, and no message is shown', async (deed) => {
  const stack = createStack()
  let heard = 0
  openDetail('store', stack, { ...STORE }, () => heard++)
  const screen = open<TenantStoreDetail>(tenantStoreController)
  await screen[deed]()
  expect([heard, stack.pages, root.initStoreCallback, said()]).toEqual([1, [], undefined, []])
  expect(root.storeItem).toEqual(deed === 'remove' ? undefined : expect.objectContaining({ id: 'S1' }))
})

test('who was left without a change is not called for the next one', async () => {
  const stack = createStack()
  let heard = 0
  openDetail('store', stack, { ...STORE }, () => heard++)
  stack.popPage()
  root.otherModelToStoreNavigator = undefined
  const { screen, pages } = fromList()
  await screen.save()
  expect([heard, pages.length, said()]).toEqual([0, 0, ['保存成功!']])
})
