import { isUnderReview } from '../approvals.ts'
import type { Call } from '../call.ts'
import config from '../config.demo.json' with { type: 'json' }
import { bare, refuse } from '../envelope.ts'
import type { Family } from '../family.ts'
import type { Kind } from '../kinds.ts'
import { addressOf } from '../photos.ts'
import { mayReadPost, VOICES } from '../posts.ts'
import { madeBoth, mayChange, OF_ACCOUNT, type Rights } from '../rights.ts'
import { accountOwner } from '../scope.ts'
import { reaches } from '../selection.ts'
import type { Row } from '../store.ts'
import { freezerOwner } from './configured.ts'
import { ofOwnFeedback, ofSeenFeedback } from './field/costs.ts'
import { ofOwnVisit } from './field/visits.ts'
import { isOwnStatement } from './orders/statements.ts'
import { OF_APPLICATION } from './sales/credit.ts'
import { isFollowedUp } from './sales/followUps.ts'
import { canRead } from './together/daily.ts'

/** Who may change what photos hang on changes them too. Of other kinds it is whoever made it. */
const CHANGES: Partial<Record<Kind, Rights>> = {
  account: accountOwner, contact: OF_ACCOUNT, collectInfo: OF_ACCOUNT, batch: OF_ACCOUNT, kaBatch: OF_ACCOUNT, opty: true, activity: true,
  creditApply: true, bondsman: OF_APPLICATION, costStatement: isOwnStatement, financeStatement: isOwnStatement,
  visitData: ofOwnVisit, costData: ofOwnFeedback, freezerCheck: freezerOwner,
}
/** What more people see than have it in their reach. */
const SEES: Partial<Record<Kind, (row: Row, call: Call) => boolean>> = {
  forumPost: mayReadPost, dailyReport: canRead, knowledge: () => true, flowUp: isFollowedUp, costData: ofSeenFeedback,
}

/** What a photo hangs on. It tells the id alone. */
const ownersOf = ({ parentid }: Row, { store }: Call) => store.withId(parentid).filter(([kind]) => kind !== 'image')

function mayChangePhoto(row: Row, call: Call): boolean {
  const owners = ownersOf(row, call)
  // Photos may wait on the phone until their visit belongs to another position than the user's.
  return owners.length ? owners.every(([kind, owner]) => madeBoth(owner, row, call) || mayChange(owner, CHANGES[kind], call)) : mayChange(row, undefined, call)
}

const maySee = (row: Row, call: Call): boolean =>
  row.createdBy === call.user.id ||
  ownersOf(row, call).every(([kind, owner]) =>
    SEES[kind]?.(owner, call) ?? (mayChange(owner, CHANGES[kind], call) || reaches(true, call)(owner) || isUnderReview(owner.id, call)))

const photo = { kind: 'image' as const, scope: mayChangePhoto }

/** A file that is no photo, or somebody else's, would go with the last photo that names it. */
const isForeign = (url: string, { store, user }: Call) =>
  Boolean(store.getFile(url)) &&
  (!url.startsWith(config.IMAGE_URL_TYPE) || Boolean(store.find('image', (other) => other.url === url && other.createdBy !== user.id)))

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
    check: (row, call, old) => {
      // The last record that names a picture is found by this text.
      const url = (row.url = String(row.url ?? ''))
      const data = /^data:image\/\w+;base64,(.+)$/s.exec(url)?.[1]
      if (!data) return void (url !== old?.url && isForeign(url, call) && refuse('无权使用该图片'))
      const name = (row.url = `${config.IMAGE_URL_TYPE}posted/${row.id}.jpg`)
      call.store.putFile(name, Buffer.from(data, 'base64'))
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

function nameOf(params: unknown): string {
  const { '*': name } = params as { '*': string }
  return name.startsWith(VOICES) ? refuse('图片不存在') : name
}
