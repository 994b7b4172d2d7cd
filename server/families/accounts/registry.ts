/*
 * Stands in for a company registry with a list computed once when the module loads. The search
 * gives short entries by page, the detail request gives one whole company by id, and the web page
 * holds the same companies as articles. Search and detail wrap their data in a JSON text, while
 * the page goes out as HTML.
 */
import { bare, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'

const TRADES = [['教育咨询', 'Private'], ['餐饮管理', 'Private'], ['酒店管理', 'Joint'], ['医院管理', 'Institution'], ['物业服务', 'State']] as const
/**
 * Seven names times five trades make 35 companies. The second name with the third trade (row 1,
 * column 2) is QX-12, 南京紫峰酒店管理有限公司, founded 2009-03-18, at 中山路113号, with a capital of 200万.
 */
const NAMES = ['金陵', '紫峰', '秦淮', '玄武', '钟山', '江宁', '苏宁']
const PEOPLE = ['赵国华', '钱晓东', '孙丽萍', '李建国', '周敏']

/** Companies as the business registry knows them. */
const COMPANIES = NAMES.flatMap((name, row) =>
  TRADES.map(([trade, econ_kind], column) => ({
    id: `QX-${row}${column}`,
    name: `南京${name}${trade}有限公司`,
    oper_name: PEOPLE[(row + column) % PEOPLE.length]!,
    start_date: `20${String(8 + row).padStart(2, '0')}-0${column + 1}-18`,
    province: 'JS',
    address: `中山路${101 + row * 10 + column}号`,
    regist_capi: `${(row + 1) * 100}万人民币`,
    status: '存续',
    econ_kind,
    scope: `${trade}；预包装食品销售`,
    org_no: `3201${row}${column}88-6`,
  })),
)

const PAGE = 10
/** It answers with a text of its own inside the envelope. */
const answer = (data: object) => JSON.stringify({ status: '200', message: '', data })

/** The business registry outside: its search, and its pages, where the part behind "#" names the company. */
export const registry: Family = (api) => {
  api.get('/mobile/account/getQxbAccntListPaging', ({ params: { accntName = '', skip } }) => {
    // Names that are alike come too, as they do there.
    const found = COMPANIES.filter(({ name }) => name.includes(accntName.trim().slice(0, 2)))
    // `skip` counts companies, not pages; missing or unreadable text starts at 0. With an empty
    // name and `skip` 30 the answer has `num` 5 and `total` 35.
    const from = Number(skip) || 0
    const items = found.slice(from, from + PAGE).map(({ id, name, oper_name, start_date }) => ({ id, name, oper_name, start_date }))
    return answer({ items, num: items.length, total: found.length })
  })
  // An unknown id is refused before `answer` runs, so it does not come back as an empty success.
  api.get('/mobile/account/getQxbAccntItemById', ({ params }) => answer(COMPANIES.find(({ id }) => id === params.accntId) ?? refuse('未找到该企业')))
  api.get('/registry', ({ reply }) => {
    reply.type('text/html; charset=utf-8')
    return bare(WEB_PAGE)
  })
}

/**
 * Articles are hidden until the part behind "#" equals their id, for instance
 * `!detail?id=QX-12&tm=1`, so the browser picks the company without asking the server. Without a
 * match the page stays blank.
 */
const WEB_PAGE = `<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>企业信息</title>
<style>body{font:18px/1.6 system-ui;margin:24px}article{display:none}article:target{display:block}dt{color:#4b5a69}dd{margin:0 0 12px}</style>
${COMPANIES.map(({ id, name, oper_name, start_date, regist_capi, address, scope }) => `<article id="!detail?id=${id}&amp;tm=1"><h1>${name}</h1><dl>
<dt>法定代表人<dd>${oper_name}<dt>成立日期<dd>${start_date}<dt>注册资本<dd>${regist_capi}<dt>地址<dd>${address}<dt>经营范围<dd>${scope}</dl></article>`).join('\n')}</html>`
