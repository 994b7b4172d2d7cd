// @vitest-environment node
import type { FastifyInstance } from 'fastify'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildServer } from './app.ts'
import type { Row } from './store.ts'
import { signIn } from './test.client.ts'

type Client = Awaited<ReturnType<typeof signIn>>

let app: FastifyInstance
/** ZHANGWEI made the records, LIMING stands above him, SUNLI works beside him, ZHENGHAO in another town. */
const users = {} as Record<'ZHANGWEI' | 'LIMING' | 'SUNLI' | 'ZHENGHAO', Client>
/** A photo of a visit that ZHANGWEI has made. */
let photo: Row
const JPEG = Buffer.from('a picture')

beforeAll(async () => {
  app = await buildServer({ dataDir: ':memory:' })
  for (const login of ['ZHANGWEI', 'LIMING', 'SUNLI', 'ZHENGHAO'] as const) users[login] = await signIn(app, login)
  const { get, post } = users.ZHANGWEI
  await post('/mobile/system/insert', { id: 'FEEDBACK', suggest: '希望更快' })
  await post('/mobile/flowUp/insert', { id: 'FOLLOW-UP', accntId: 'ST-00006', description: '已联系' })
  await post('/mobile/image/upsert', { id: 'PHOTO', module: 'SOS', parentid: 'SHELF', url: `data:image/jpeg;base64,${JPEG.toString('base64')}` })
  const visits = (await get<Row[]>('/qz/visitRecords/queryByExamplePage', { status: 'visited', securityModel: 'my' })).result
  for (const { id: visitId } of visits) {
    const { result } = await get<Row[]>('/qz/visitDailyData/queryAllStepContent', { visitId })
    const data = result.find(({ stepType }) => stepType === 'Photo')
    if (data) photo = (await photos(users.ZHANGWEI, data.id)).at(0)!
  }
})
afterAll(() => app.close())

const photos = async ({ get }: Client, parentid: unknown) =>
  (await get<Row[]>('/mobile/image/queryByExamplePage', { module: 'visitExecuteDetail', parentid: String(parentid) })).result

const contact = async () => (await users.ZHANGWEI.get<Row[]>('/mobile/pick/queryContact', { accntId: 'ST-00006' })).result[0]!
const opty = async () => (await (await signIn(app, 'LINHUI')).get<Row[]>('/mobile/opty/queryByExamplePage')).result[0]!

test.each<[what: string, attempt: (other: Client) => Promise<{ success: boolean }>]>([
  ['a photo by its caption', ({ post }) => post('/mobile/image/upsert', { id: 'PHOTO', imgdesc: '假' })],
  ['a photo by deleting it', ({ get }) => get('/mobile/image/deleteById', { id: 'PHOTO' })],
  ['a photo of a visit', ({ get }) => get('/mobile/image/deleteById', { id: photo.id })],
  ['a visit by one more photo', ({ post }) => post('/mobile/image/insert', { id: 'MORE', module: 'visitExecuteDetail', parentid: photo.parentid, url: 'x' })],
  ['a contact', async (other) => other.post('/mobile/contact/contactsInsertOrUpdate', { ...(await contact()), mobilePhone: '0' })],
  ['a contact by taking it away', async (other) =>
    other.post('/mobile/contact/contactsInsertOrUpdate', { ...(await contact()), acctId: 'ST-00005' })],
  ['a follow-up', ({ post }) => post('/mobile/flowUp/insert', { id: 'FOLLOW-UP', accntId: 'ST-00006', description: '假' })],
  ['feedback', ({ post }) => post('/mobile/system/insert', { id: 'FEEDBACK', suggest: '假' })],
  ['feedback by deleting it', ({ get }) => get('/mobile/system/deleteById', { id: 'FEEDBACK' })],
  ['an opportunity', async ({ post }) => post('/mobile/opty/optySubmitUpdate', { id: (await opty()).id, userId: 'EMP-08' })],
])("a stranger cannot change another's records: %s", async (_what, attempt) => {
  expect(await attempt(users.ZHENGHAO)).toMatchObject({ success: false, message: expect.stringMatching(/^无权/) as string })
})

test('whoever looks after an outlet, alone or with others, changes its contacts', async () => {
  const phone = async (client: Client, mobilePhone: string) =>
    (await client.post('/mobile/contact/contactsInsertOrUpdate', { ...(await contact()), mobilePhone })).success
  expect([await phone(users.ZHANGWEI, '1'), await phone(users.LIMING, '2'), await phone(users.SUNLI, '3')]).toEqual([true, true, false])
  // SUNLI is in the team of the dealer.
  const [head] = (await users.SUNLI.get<Row[]>('/mobile/pick/queryContact', { accntId: 'DL-01' })).result
  expect((await users.SUNLI.post('/mobile/contact/contactsInsertOrUpdate', { ...head, mobilePhone: '3' })).success).toBe(true)
})

test('photos of a visit are seen by the supervisor and changed by the visitor', async () => {
  expect(await photos(users.LIMING, photo.parentid)).toMatchObject([{ id: photo.id }])
  expect((await users.LIMING.get('/mobile/image/deleteById', { id: photo.id })).success).toBe(false)
  expect((await users.ZHANGWEI.post('/mobile/image/upsert', { id: photo.id, imgdesc: '门头' })).success).toBe(true)
})

test('a stored picture is neither replaced nor deleted through a record of another', async () => {
  const { headers, get, post } = users.ZHENGHAO
  const name = String(photo.url).split('/storage/')[1]!
  const put = (payload: Buffer, url = `/action/storage/${name}`) =>
    app.inject({ method: 'PUT', url, payload, headers: { ...headers, 'content-type': 'image/jpeg' } })
  const stored = async () => (await app.inject({ url: `/action/storage/${name}`, headers })).rawPayload
  const before = await stored()
  expect((await put(JPEG)).json()).toMatchObject({ success: false })
  // What a phone sends again is no error.
  expect((await put(before)).json()).toEqual({ url: name })
  await post('/mobile/image/insert', { id: 'BORROWED', module: 'SOS', parentid: 'X', url: name })
  expect((await get('/mobile/image/deleteById', { id: 'BORROWED' })).success).toBe(true)
  expect(await stored()).toEqual(before)
})

test('the list of those who may read a discussion is changed by whoever made it', async () => {
  const change = ({ post }: Client, contactId: string, removeList: string[] = []) => post('/mobile/forum/contactsInsert', { noteId: 'N1', contactId, removeList })
  await users.ZHANGWEI.post('/mobile/forum/forumNotePost', { id: 'N1', noteTitle: '冷柜调整' })
  await change(users.ZHANGWEI, 'EMP-02,EMP-06')
  expect((await change(users.ZHENGHAO, 'EMP-09', ['EMP-02'])).success).toBe(false)
  expect((await change(users.ZHANGWEI, 'EMP-02', ['EMP-06'])).success).toBe(true)
  const { result } = await users.LIMING.get<Row[]>('/mobile/forum/queryForumContactAuthList', { noteId: 'N1' })
  expect(result.map(({ contactId }) => contactId)).toEqual(['EMP-02'])
})
