/*
 * Tests the way of a business card from the chosen photo to the card page. The helper scan plays
 * both the user and the service: it asks for a photo, picks the camera, waits for the request and
 * returns the address that was called. The tests then look at what is left in the shared root, on
 * the page stack, in the events and in the log.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { on } from '@/app/events'
import { localLog } from '@/app/log'
import { createStack } from '@/app/stack'
import { root } from '@/app/state'
import { dialogs, toastText } from '@/platform/dialogs'
import { getPhoto, readCard, type CardResult } from './cardScan'

vi.mock('./watermark', () => ({ compress: async (jpeg: Blob) => ({ jpeg }) }))

const account = { PIN: 'PIN-1', user: 'me@example.com', pass: 'SECRET' }

beforeEach(() => {
  ROOT.CLIENT_TYPE = 'android'
  ROOT.SETTINGS = { cardScan: { url: '/cards', ...account } }
  vi.stubGlobal('phone', { takePhoto: async () => new Blob(['x'], { type: 'image/jpeg' }) })
})
afterEach(() => vi.unstubAllGlobals())

async function scan(what: Parameters<typeof getPhoto>[0], reply: () => Response) {
  const request = vi.fn(async (_url: string) => reply())
  vi.stubGlobal('fetch', request)
  getPhoto(what)
  // Index 0 stands for the camera in choosePhoto, 1 for the album.
  dialogs.at(-1)?.close(0)
  await vi.waitFor(() => expect(request).toHaveBeenCalled())
  // The request is not the end of a scan: its reply is still to be read and handed on. getPhoto
  // returns no promise to wait for, hence the short pause.
  await new Promise((done) => setTimeout(done, 20))
  return request.mock.calls[0]![0]
}

test('the parts of a card find their places', () => {
  const titles = [{ item: '经理' }, { item: '顾问' }]
  const organization = [{ item: { name: '甲公司' } }, { item: { name: '乙公司' } }]
  // Titles are matched to companies by position, so the second company, which has no title, gets
  // '(null)'.
  expect(readCard({ organization, title: titles.slice(0, 1) }, '').companys).toEqual([
    { company: '甲公司', jobtitle: '经理' },
    { company: '乙公司', jobtitle: '(null)' },
  ])
  // The list is built from the companies, so a second title without a company is dropped.
  expect(readCard({ organization: organization.slice(0, 1), title: titles }, '').companys).toHaveLength(1)

  // The first type decides: 'cellular' in second place still gives WORK, and so does a number
  // without a type.
  const telephone = [['cellular'], ['work', 'cellular'], undefined].map((type) => ({ item: { number: '1', ...(type && { type }) } }))
  expect(readCard({ telephone }, '').phones.map(({ itemLabel }) => itemLabel)).toEqual(['CELL', 'WORK', 'WORK'])
  expect(readCard({}, 'data:x')).toEqual({
    image: 'data:x', lastName: '', firstName: '', companys: [], phones: [], emails: [], addresses: [], url: [],
  })
})

test('a card opens its page; another photo of it goes to the page that is open', async () => {
  const navigator = createStack()
  const address = await scan({ navigator, from: 'contact', id: 'A1' }, () => Response.json({ formatted_name: [{ item: '顾文斌' }] }))
  expect(Object.fromEntries(new URLSearchParams(address.split('?')[1]))).toEqual({ ...account, lang: '7', json: '1', size: '2000' })
  expect(root.cardScanBackResult?.list).toMatchObject({ lastName: '顾文斌', image: 'data:image/jpeg;base64,eA==' })
  expect(navigator.pages.map(({ path }) => path)).toEqual(['html/common/card.result'])

  const heard: CardResult[] = []
  const off = on('cardResultReScan', (result) => heard.push(result))
  // A rescan brings no navigator or customer of its own. Those of the first scan stay in root,
  // which is why there is still one page and the id A1.
  await scan('reScan', () => Response.json({ formatted_name: [{ item: '顾斌' }] }))
  off()
  expect(heard[0]!.list.lastName).toBe('顾斌')
  expect([navigator.pages.length, root.cardScanAccountId]).toEqual([1, 'A1'])
})

// A refused request shows its status, and a good status with a body that is no JSON has a message
// of its own. A request that throws has no status and counts as 0; its error text carries the
// password, to prove that it does not reach the log.
test.each([
  ['解析错误: Code = 401', () => new Response('', { status: 401 })],
  ['全能王名片数据返回异常.', () => new Response('<html>')],
  ['解析错误: Code = 0', () => { throw new TypeError('Failed to fetch /cards?pass=SECRET') }],
])('%s', async (message, reply) => {
  await scan({ navigator: createStack(), from: 'home' }, reply)
  expect(toastText.value).toBe(message)
  expect(JSON.stringify(localLog)).not.toContain(account.pass)
})

test('a desktop scans no cards', () => {
  ROOT.CLIENT_TYPE = 'web'
  getPhoto({ navigator: createStack(), from: 'home' })
  expect(dialogs.at(-1)?.message).toBe('只有app支持此功能，请下载app使用！')
})
