import { beforeEach, expect, test, vi } from 'vitest'
import { because, runAction } from './action'
import { HttpFailure } from './http'
import { waitMask } from './waitMask'

const { showAlert, post } = vi.hoisted(() => ({ showAlert: vi.fn(), post: vi.fn() }))
vi.mock('@/app/alert', () => ({ showAlert }))
vi.mock('./http', async (original) => ({ ...(await original<object>()), http: { post } }))

const save = { path: '/save', body: { id: '1' }, done: '保存成功！', refused: '保存失败：', failed: '系统错误!' }
beforeEach(() => void vi.resetAllMocks())

test.each([
  [{ success: true }, '保存成功！', true],
  [{ success: false, message: '门店已停用' }, '保存失败：门店已停用', false],
  [{ success: false }, '保存失败：', false],
  [{ success: false, message: '已被他人修改', outdated: true }, '已被他人修改', false],
  [undefined, '系统错误!', false],
])('the answer %j says %s', async (reply, message, accepted) => {
  if (reply) post.mockResolvedValue(reply)
  else post.mockRejectedValue(new HttpFailure({ method: 'POST', url: '/save' }))
  expect(await runAction(save)).toEqual(accepted ? reply : undefined)
  expect(showAlert.mock.calls).toEqual([[message]])
  expect(waitMask.visible).toBe(false)
})

test.each([
  ['修改失败', { result: '记录已锁定', message: '失败' }, '修改失败记录已锁定'],
  ['修改失败', { result: null, message: '失败' }, '修改失败失败'],
  ['修改失败', {}, '修改失败'],
  ['', {}, undefined],
])('a reason may come as the result: %s%j', async (refused, reply, message) => {
  post.mockResolvedValue({ success: false, ...reply })
  await runAction({ path: '/save', about: 'form', refused: because(refused) })
  expect(showAlert.mock.calls).toEqual(message ? [[message]] : [])
})

test('what has no text is not said', async () => {
  post.mockResolvedValueOnce({ success: false, message: '门店已停用' }).mockRejectedValueOnce(new HttpFailure({ method: 'POST', url: '/save' }))
  const silent = { path: '/save', about: 'form' }
  expect([await runAction(silent), await runAction(silent)]).toEqual([undefined, undefined])
  expect(showAlert).not.toHaveBeenCalled()
})

test('a second tap saves nothing while the first is under way; afterwards it does', async () => {
  post.mockResolvedValue({ success: true })
  const both = await Promise.all([runAction(save), runAction(save)])
  expect(both).toEqual([{ success: true }, undefined])
  expect(post).toHaveBeenCalledOnce()
  expect(await runAction(save)).toEqual({ success: true })
})
