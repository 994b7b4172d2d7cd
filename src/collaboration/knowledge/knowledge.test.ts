import { expect, test, vi } from 'vitest'
import { ROOT } from '@/app/config'
import { root } from '@/app/state'
import { asked, ok, open, said, server, settled } from '@/test.kit'
import { knowledgeItemController, type ArticlePage } from './article.controller'
import { knowledgeListController, type Articles } from './articles.controller'
import { knowledgebaseController, type KnowledgeBase } from './overview.controller'

const entry = (type: string, val: string, name: string, parentName = '') => ({ type, val, name, parentName })
const lists = (parent: string) => {
  root.lov = {
    KNOWLEDGE_TYPE: [entry('KNOWLEDGE_TYPE', 'Product', '产品知识'), entry('KNOWLEDGE_TYPE', 'Sales', '销售方法')],
    KNOWLEDGE_SECONDARY_TYPE: [entry('KNOWLEDGE_SECONDARY_TYPE', 'Milk', '常温奶', parent)],
  }
}

test.each(['Product', '产品知识'])('the parts of a category are found by its code or text, and a new article there belongs to both: %s', async (parent) => {
  lists(parent)
  const num = 1
  server.answers = { ...server.answers, queryByExamplePage: ok([]), queryKnowledgeTypeNum: ok([
    { type: 'Product', typeLevel: 'toptype', num }, { type: 'Milk', typeLevel: 'subtype', num }, { type: 'Other', typeLevel: 'subtype', num },
  ]) }
  const base = open<KnowledgeBase>(knowledgebaseController)
  await settled()
  expect(base.KnowledgeTopTypeNum.map((category) => base.partsOf(category).map(({ type }) => type))).toEqual([['Milk']])
  base.goKnowledgeList('Milk', 'sub')
  const list = open<Articles>(knowledgeListController, {}, base)
  list.newItemPage(list.knowledgeListNavigator)
  expect([server.sentTo('queryByExamplePage')[0]!.subType, list.currentvalue]).toEqual(['Milk', '常温奶知识文章'])
  expect(list.knowledgeItem).toMatchObject({ type: 'Product', subType: 'Milk', dataOperationType: 'new', author: '张伟' })
})

/** Opens an article; the service answers each of its paths so, or not at all. */
async function read(answers: Record<string, unknown>) {
  ROOT.SETTINGS = { readCounts: 'https://counts.example' }
  const sent: Record<string, unknown>[] = []
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const path = /(\w+)\.php$/.exec(url)![1]!
    sent.push({ path, ...(JSON.parse(body) as object) })
    if (!(path in answers)) throw new TypeError('unreachable')
    return { json: async () => ({ result: answers[path] }) }
  })
  const screen = open<ArticlePage>(knowledgeItemController, { knowledgeItem: { id: 'K1' } })
  await settled()
  return { screen, sent }
}

test.each([
  [{ num1: 5 }, 6],
  [{ num1: '0' }, 1],
  [{ num1: 0 }, 0],
  [{}, 0],
])('of %o readers the page makes %i', async (total, readers) => {
  expect((await read({ total, gettotal: total, get: [] })).screen.totalNum).toBe(readers)
})

test('an article is liked once, and nothing but the address of the page goes out', async () => {
  const { screen, sent } = await read({ total: { num1: 2 }, gettotal: { num1: 2 }, get: [] })
  expect([screen.likeNum, screen.isLike]).toEqual([2, false])
  screen.clickLike()
  await settled()
  expect([screen.likeNum, screen.isLike]).toEqual([3, true])
  expect(sent.filter(({ path }) => path === 'read').map(({ DC_TYPE, OBJ_ID, QUR_STR }) => [DC_TYPE, OBJ_ID, QUR_STR])).toEqual([['read', 'K1', ''], ['like', 'K1', '']])
  expect((await read({ total: {}, gettotal: {}, get: [{}] })).screen.isLike).toBe(true)
})

test('without the service the article can be read', async () => {
  await read({})
  expect([asked(), said()]).toEqual([['error'], []])
})
