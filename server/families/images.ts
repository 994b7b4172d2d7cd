import type { Call } from '../call.ts'
import config from '../config.demo.json' with { type: 'json' }
import { bare, refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import { mayReadPost } from '../posts.ts'
import { follows, mayChange, type Rights } from '../saving.ts'
import type { Row } from '../store.ts'
import { freezerOwner } from './configured.ts'
import { ofOwnFeedback } from './field/costs.ts'
import { ofOwnVisit } from './field/visits.ts'

/** By photo group: who may change the record that the photos show changes them too. Others are their maker's. */
const RIGHTS = new Map<unknown, Rights>([
  ['visitExecuteDetail', follows('visitData', 'parentid', ofOwnVisit)],
  ['costFeedback', follows('costData', 'parentid', ofOwnFeedback)],
  ['freezer', follows('freezerCheck', 'parentid', freezerOwner)],
  ['forum', follows('forumPost', 'parentid', undefined)],
])
const photo = { kind: 'image' as const, scope: (row: Row, call: Call) => mayChange(row, RIGHTS.get(row.module), call) }

/** The photos of a post are for those who may read it. */
function maySee({ module, parentid }: Row, call: Call): boolean {
  const post = module === 'forum' && call.store.get('forumPost', parentid)
  return !post || mayReadPost(post, call)
}

/** Photos of records, the object storage that they lie in, and the reading of business cards. */
export const images: Family = (api) => {
  api.all('/mobile/image/queryByExamplePage', {
    kind: 'image',
    match: ['module'],
    where: (row, call) => Boolean(row.parentid) && row.parentid === call.params.parentid && maySee(row, call),
    sort: 'created',
    map: (row, call) => ({ ...row, url: addressOf(row.url, call), smallurl: addressOf(row.smallurl ?? row.url, call) }),
  })
  api.save(['/mobile/image/insert', '/mobile/image/upsert'], {
    ...photo,
    check: (row, { store }) => {
      const data = /^data:image\/\w+;base64,(.+)$/s.exec(String(row.url))?.[1]
      if (!data) return
      row.url = `${config.IMAGE_URL_TYPE}posted/${row.id}.jpg`
      store.putFile(String(row.url), Buffer.from(data, 'base64'))
    },
  })
  api.remove('/mobile/image/deleteById', {
    ...photo,
    check({ id, url }, { store }) {
      // Records name their picture themselves: it goes with the last that does.
      if (!store.find('image', (other) => other.url === url && other.id !== id)) store.removeFile(String(url))
    },
  })

  api.file('PUT', '/storage/*', (picture, { request, store }) => {
    const name = nameOf(request.params)
    const known = store.getFile(name)
    if (known && !known.equals(picture)) refuse('图片已存在')
    store.putFile(name, picture)
    return bare({ url: name })
  })
  api.get('/storage/*', ({ request, reply, store }) => {
    const picture = store.getFile(nameOf(request.params))
    if (!picture) {
      reply.code(404)
      return refuse('图片不存在')
    }
    // A picture never changes under its name.
    reply.type('image/jpeg').header('cache-control', 'private, max-age=31536000, immutable')
    return bare(picture)
  })

  // Stands in for the outside service: whatever the photo shows, it reads this card.
  api.file('POST', '/BCRService/BCR_VCF2', (_picture, { params }) => {
    const account = config.SETTINGS.cardScan
    if (params.PIN !== account.PIN || params.user !== account.user || params.pass !== account.pass) refuse('账号不正确')
    return bare({
      formatted_name: [{ item: '顾文斌' }],
      organization: [{ item: { name: '南京金陵便利连锁有限公司' } }],
      title: [{ item: '采购经理' }],
      telephone: [{ item: { number: '13851400288', type: ['cellular'] } }, { item: { number: '025-84400188', type: ['work'] } }],
      email: [{ item: 'guwenbin@example.com' }],
      label: [{ item: { address: '南京市玄武区中山东路300号' } }],
    })
  })
}

const nameOf = (params: unknown) => (params as { '*': string })['*']

/** The photos of a record, as records show them themselves. */
export const photosOf = (module: string, parentid: string, call: Call) =>
  call.store
    .list('image')
    .filter((row) => row.parentid === parentid && row.module === module)
    .map(({ id, url }) => ({ id, bigurl: addressOf(url, call) }))

export const addressOf = (name: unknown, { request }: Call) => `http://${request.headers.host}/action/storage/${String(name)}`
