import { readdirSync, readFileSync } from 'node:fs'
import { entry } from '../body.ts'
import * as freezer from '../configured/freezer.ts'
import { bare, refuse } from '../envelope.ts'
import type { Family } from '../family.ts'

const folder = new URL('../configured/', import.meta.url)
const templates = new Map(
  readdirSync(folder).filter((name) => name.endsWith('.html')).map((name) => [name, readFileSync(new URL(name, folder), 'utf8')]),
)

/** Lists and forms by their code; they are shown in the order in which they are written. */
const descriptions: Record<string, object[]> = { freezer: freezer.form, freezerList: freezer.list }

/** The record names people and organisations of its own choice, so its owner needs fields of other names. */
export const freezerOwner = { postn: 'ownerPostnId', org: 'ownerOrgId', dealer: ['acctParentId'] }

/** The CRM web server's part: modules that the app shows by their description. And the records of one such module. */
export const configured: Family = (api) => {
  api.get('/portal/autoCfgItem/getExtConfig', ({ params }) => {
    const items = entry(descriptions, params.objCode)
    return bare(items ? items.map((item, seq) => ({ active: 'Y', seq, ...item })) : { error: '该模块尚未配置' })
  })
  api.get('/template/:name', ({ request, reply }) => {
    const text = templates.get((request.params as { name: string }).name)
    reply.code(text === undefined ? 404 : 200).type('text/html; charset=utf-8')
    return bare(text ?? '')
  })

  const check = { kind: 'freezerCheck' as const, scope: freezerOwner }
  api.list('/qz/freezerCheck/queryByExamplePage', { ...check, search: ['acctName', 'code'], sort: '-checkDate' })
  api.remove('/qz/freezerCheck/deleteById', check)
  api.save('/qz/freezerCheck/upsert', {
    ...check,
    check: (row, { store }) => {
      if (store.list('freezerCheck').some(({ id, code, checkDate }) => id !== row.id && code === row.code && checkDate === row.checkDate)) {
        refuse('该冰柜当天已巡检')
      }
    },
  })
}
