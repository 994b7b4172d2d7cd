/*
 * Serves daily reports with their comments and likes. A report is stamped on insert with the
 * author's name and organisation from the session, and that organisation later decides which
 * circles can read it once it is shared. canRead guards commenting, liking and the list of
 * comments, while the report list picks either the user's scope or one shared circle. Likes and
 * comments are rows of their own, counted whenever a report is shown.
 */
import { isBlank } from '../../body.ts'
import type { Call } from '../../call.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { photosOf } from '../../photos.ts'
import { orgsAbove, orgsBelow } from '../../scope.ts'
import { page, reaches, select, type ListOptions } from '../../selection.ts'
import type { Row } from '../../store.ts'

/** The organisations whose shared reports the user may read: his own, and the region and the district that he works in. */
const circlesOf = ({ store, user }: Call) =>
  orgsAbove(store, user.org_id).filter(({ id, type }) => id === user.org_id || ['Region', 'District'].includes(String(type)))

/**
 * Three things must hold: the report is shared, orgId is one of the user's own circles, and the
 * report's organisation lies within that circle. Asking for a foreign region therefore yields
 * nothing, even if reports are shared there.
 */
const isShared = (report: Row, orgId: unknown, call: Call) =>
  report.publicFlg === 'Y' && circlesOf(call).some(({ id }) => id === orgId && orgsBelow(call.store, id).has(String(report.orgId)))

/**
 * Readable through the user's scope or through any of his circles. Since each id passed on comes
 * from circlesOf, isShared here only decides on the flag and the report's organisation. A missing
 * report is not readable, so callers needn't check for it first.
 */
export const canRead = (report: Row | undefined, call: Call): boolean =>
  Boolean(report && (reaches(true, call)(report) || circlesOf(call).some(({ id }) => isShared(report, id, call))))

/**
 * One fixed id for each pair of report and user, such as 'MINE-EMP-02'. It limits a user to one
 * like per report and lets favorFlag be found without a search.
 */
const likeId = (reportId: unknown, { user }: Call) => `${String(reportId)}-${user.id}`

const shown = (row: Row, call: Call) => {
  // Counted from the rows on each reading, so there is no stored total to keep in step when a like
  // is taken back.
  const count = (kind: 'dailyLike' | 'dailyReply') => call.store.list(kind).filter(({ noteId }) => noteId === row.id).length
  return {
    ...row,
    imageList: photosOf('daily', row.id, call),
    favorFlag: call.store.get('dailyLike', likeId(row.id, call)) ? 'Y' : 'N',
    favorNum: count('dailyLike'),
    replayNum: count('dailyReply'),
  }
}

/** Daily reports, what colleagues say to them, and who likes them. */
export const daily: Family = (api) => {
  api.get('/qz/daily/queryByExamplePage', (call) => {
    const { publicFlg, orgId } = call.params
    // With publicFlg 'Y' the circle test takes the place of the scope; otherwise the scope applies
    // and orgId is ignored.
    const options: ListOptions = {
      kind: 'dailyReport', search: ['note', 'noteTitle', 'simpleNote', 'userName'], sort: '-created', map: shown,
      ...(publicFlg === 'Y' ? { where: (row) => isShared(row, orgId, call) } : { scope: true }),
    }
    return page(select(options, call), options, call)
  })
  api.get('/mobile/user/queryParentOrgId', ({ store, user, params }) => {
    const org = orgsAbove(store, user.org_id).find(({ type }) => type === params.org_type)
    return beside({ orgId: org?.id ?? refuse('找不到上级组织') })
  })

  api.save('/qz/daily/insert', {
    kind: 'dailyReport',
    // Assigned over whatever the request holds, so a client can't hand in a report under another
    // name or organisation.
    check(row, { user }) {
      if (isBlank(row.note)) refuse('内容不能为空')
      Object.assign(row, { userName: user.name, orgName: user.org_name, orgId: user.org_id, postnId: user.postn_id })
    },
  })
  // The object with publicFlg is built before Object.assign runs, so it reads the value that was
  // sent, although old is copied over the row first. Anything but 'Y' is stored as 'N'.
  api.save('/qz/daily/update', {
    kind: 'dailyReport',
    // Nothing else of a report that was handed in changes.
    check: (row, _call, old) => void Object.assign(row, old ?? refuse('日报不存在'), { publicFlg: row.publicFlg === 'Y' ? 'Y' : 'N' }),
  })

  api.post('/qz/daily/incrFavorAmount', (call) => {
    const { store, user, body, clock } = call
    if (!canRead(store.get('dailyReport', body.moduleId), call)) refuse('日报不存在或无权查看')
    const id = likeId(body.moduleId, call)
    // A switch: remove reports whether there was a like. The first call stores one, the second
    // takes it away, the third stores it again.
    if (!store.remove('dailyLike', id)) store.put('dailyLike', { id, noteId: body.moduleId, userId: user.id, created: clock.text() })
  })

  api.list('/qz/dailyReply/queryByExamplePage', {
    kind: 'dailyReply',
    where: (row, call) => row.noteId === call.params.noteId && canRead(call.store.get('dailyReport', row.noteId), call),
    sort: '-created',
  })
  api.save('/qz/dailyReply/insert', {
    kind: 'dailyReply',
    check(row, call) {
      const { store, user } = call
      if (isBlank(row.reply)) refuse('请输入评论内容')
      if (!canRead(store.get('dailyReport', row.noteId), call)) refuse('日报不存在或无权查看')
      // Only a 'reply' is addressed to somebody, and that person must exist. Other types get an
      // empty beReplyName, whatever the request says.
      const other = row.replyType === 'reply' ? (store.get('emp', row.beReplyId) ?? refuse('回复对象不存在')) : undefined
      // The writer comes from the session and the addressee's name from the employee record, so
      // neither can be made up in the request.
      Object.assign(row, { replyId: user.id, userName: user.name, beReplyName: other?.name ?? '' })
    },
  })
}
