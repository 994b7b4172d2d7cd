import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive, type EffectScope } from 'vue'
import { ROOT } from '@/app/config'
import { on } from '@/app/events'
import { root } from '@/app/state'
import { dialogs, toastText } from '@/platform/dialogs'
import type { User } from '@/services/auth'
import { http } from '@/services/http'
import { photoListController, type PhotoList, type PhotoListOptions } from './photoList.controller'
import { upload } from './upload'

vi.mock('@/services/http')
vi.mock('@/platform/indexedStore', () => {
  const nothing = async () => []
  return { indexedStore: () => ({ getBelow: nothing, keysBelow: nothing, put: nothing, delete: nothing }) }
})
vi.mock('./upload', () => ({ upload: vi.fn(), objectKey: () => 'key' }))
vi.mock('./watermark', () => ({ compress: async () => ({ jpeg: new Blob(), size: { width: 1, height: 1 } }) }))
vi.mock('@/services/ids', () => ({ getId: () => 'NEW', NoIdError: class extends Error {} }))

let scope: EffectScope
let heard: string[]

beforeEach(() => {
  ROOT.CLIENT_TYPE = 'android'
  root.user = {} as User
  heard = []
  scope = effectScope()
  vi.stubGlobal('phone', { takePhoto: async () => new Blob() })
})
afterEach(() => {
  scope.stop()
  vi.unstubAllGlobals()
  vi.resetAllMocks()
  dialogs.length = 0
})

const settle = () => new Promise((done) => setTimeout(done))

async function open(options: Partial<PhotoListOptions> = {}, stored = ['OLD'], isReadOnly = false): Promise<PhotoList> {
  vi.mocked(http.get).mockResolvedValueOnce({ success: true, result: stored.map((id) => ({ id, url: `/${id}.jpg` })) })
  const screen = reactive({}) as PhotoList
  scope.run(() => {
    on('imageSuccessfulSave', (text) => heard.push(text))
    photoListController(screen, { parentid: 'R1', module: 'SOS', newpicture: true, knownew: true, ...options }, () => isReadOnly)
  })
  await settle()
  return screen
}

async function take(screen: PhotoList) {
  screen.PxagetPhoto()
  dialogs.at(-1)!.close(0)
  await settle()
}

test.each([
  [{ candelold: true, candelnew: true }, [true, true]],
  [{ candelold: true }, [true, false]],
  [{ candelnew: true }, [false, true]],
  [{}, [false, false]],
])('%o: stored and new photos that can be deleted', async (rule, expected) => {
  const screen = await open(rule)
  await take(screen)
  expect(screen.picList.map(screen.canDelete)).toEqual(expected)
})

test('a photo that was not sent stays, and is sent under the same id when it is tapped', async () => {
  const screen = await open({}, [])
  vi.mocked(upload).mockResolvedValueOnce({ why: 'refused', text: '保存失败:满了' })
  await take(screen)
  expect([screen.picList[0]!.state, toastText.value, heard]).toEqual(['failed', '保存失败:满了', []])

  screen.PxaImgShow(screen.picList[0]!)
  await settle()
  expect([screen.picList[0]!.state, heard]).toEqual(['saved', ['R1']])
  expect(vi.mocked(upload).mock.calls.map(([{ id }]) => id)).toEqual(['NEW', 'NEW'])
})

test('a refused deletion leaves the photo; the last one to go is reported', async () => {
  const screen = await open({ candelold: true })
  const remove = async (success: boolean) => {
    vi.mocked(http.get).mockResolvedValueOnce({ success, message: '已归档' })
    const deleted = screen.delById(screen.picList[0]!)
    dialogs.at(-1)!.close(1)
    await deleted
  }
  await remove(false)
  expect([screen.picList.length, toastText.value]).toEqual([1, '删除失败：已归档'])
  await remove(true)
  expect([screen.picList.length, toastText.value, heard]).toEqual([0, '已删除.', ['R1', 'R1+S']])
})

test('a screen that only shows refuses new photos and deletions', async () => {
  const screen = await open({ candelold: true }, ['OLD'], true)
  screen.PxagetPhoto()
  await screen.delById(screen.picList[0]!)
  expect([dialogs.length, toastText.value]).toEqual([0, '当前只读状态，不能进行该操作！'])
})

test('a desktop shows photos without taking or reporting any', async () => {
  ROOT.CLIENT_TYPE = 'web'
  const screen = await open()
  expect([screen.picList.length, screen.canAdd, heard]).toEqual([1, false, []])
})

test('the second form reports an upload from its start, and that nothing came of it', async () => {
  const screen = await open({ form: 'pictureList2' }, [])
  vi.mocked(upload).mockResolvedValueOnce({ why: 'unanswered', text: '系统错误！' })
  await take(screen)
  expect(heard).toEqual(['R1+G', 'R1+E'])
})

test('a caption is saved once the box is left, and again after a failure', async () => {
  const screen = await open({ addcomments: true })
  const [photo] = screen.picList
  await screen.blurEvent(photo!)
  expect(http.post).not.toHaveBeenCalled()

  photo!.imgdesc = '端架'
  screen.changeEvent(photo!)
  vi.mocked(http.post).mockRejectedValueOnce(new Error()).mockResolvedValue({ success: true })
  for (let i = 0; i < 3; i++) await screen.blurEvent(photo!)
  const save = ['/mobile/image/upsert', { dataOperationType: 'update', id: 'OLD', imgdesc: '端架' }]
  expect(vi.mocked(http.post).mock.calls).toEqual([save, save])
})
