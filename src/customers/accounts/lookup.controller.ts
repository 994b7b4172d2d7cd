import { showAlert } from '@/app/alert'
import { ROOT } from '@/app/config'
import { on } from '@/app/events'
import { isEmpty, reasonOf } from '@/app/helpers'
import { root, stillOpen } from '@/app/state'
import { openInApp } from '@/platform/browser'
import { runQuery } from '@/services/query'
import { factsOf, type Company } from './company'
import type { Customer } from './customer'

declare module '@/app/state' {
  interface Shared {
    /** A company that is to become a customer; the next customer's page takes it. */
    qixinbaoAccntItem: Company | undefined
  }
}

export const SEARCH_MODEL = 'qixinbao'

interface CompanyRow {
  id: string
  name: string
  /** Its legal representative. */
  oper_name?: string
  start_date?: string
}

interface Companies {
  items: CompanyRow[]
  /** Rows on this page, and all that there are. */
  num: number
  total: number
}

export interface Lookup {
  qixinbaosearchText: string
  qixinbaoAccnt: { message: string; items: CompanyRow[]; total: number; skip: number }
  /** The foot asks for more from the first answer on. */
  hasAnswer: boolean
  searchQiXinBao(isNew?: boolean): Promise<void>
  newAccountFromQiXinBao(row: CompanyRow): Promise<void>
  goToQiXinBao(row: CompanyRow): void
}

function parsed<T>(text: string): T | null {
  try {
    return JSON.parse(text) as T | null
  } catch {
    return null
  }
}

/** Asks the registry, whose answer is a text of its own inside the server's. */
async function ask<T>(path: string, params: object, mask?: string): Promise<T | undefined> {
  const reply = await runQuery<string>({ path: `/mobile/account/${path}`, params, refused: '查询失败：', failed: '系统错误!', ...(mask && { mask }) })
  if (!reply) return undefined
  const answer = parsed<{ status?: unknown; message?: string; data?: T }>(reply.result)
  if (String(answer?.status) === '200' && answer?.data) return answer.data
  showAlert(`查询失败：${answer ? (answer.message ?? '') : '返回的数据无法识别'}`)
  return undefined
}

/** Finds companies in the business registry, and fills a customer from one or begins a new one. */
export function lookupController(screen: Lookup & { accntItem?: Customer }): void {
  // Taken now: a search popover may offer the lookup anew meanwhile.
  const { qixinbaoFrom: from, qixinbaoNavigator: stack } = root
  const isOpen = stillOpen()

  Object.assign(screen, {
    qixinbaosearchText: root.qixinbaosearchText ?? '',
    qixinbaoAccnt: { message: '点击右上角查询客户', items: [], total: 0, skip: 0 },
    hasAnswer: false,
    async searchQiXinBao(isNew = false) {
      const { qixinbaoAccnt: found } = screen
      if (isNew) Object.assign(found, { items: [], total: 0, skip: 0 })
      const page = await ask<Companies>('getQxbAccntListPaging', { accntName: screen.qixinbaosearchText, skip: found.skip }, '正在查询工商信息..')
      if (!page) return
      screen.hasAnswer = true
      found.items.push(...page.items)
      found.skip += Number(page.num)
      found.total = Number(page.total)
      found.message = `${found.skip} of ${found.total}${found.skip < found.total ? ',点击加载更多' : ',已加载完毕'}`
    },
    async newAccountFromQiXinBao({ id }) {
      const company = await ask<Company>('getQxbAccntItemById', { accntId: id })
      if (!company || !isOpen()) return
      if (from === 'item') {
        Object.assign(screen.accntItem!, factsOf(company))
        stack?.popPage()
      } else if (from === 'list') {
        root.qixinbaoAccntItem = company
        stack?.pushPage('html/vrl-account/accnt.item.main')
      }
    },
    goToQiXinBao({ id }) {
      const { companyRegistry } = ROOT.SETTINGS
      if (!companyRegistry) return showAlert('未配置企业信息服务')
      const address = `${new URL(companyRegistry, location.href).href}#!detail?${new URLSearchParams({ id, tm: '1' }).toString()}`
      try {
        openInApp(address, undefined, 'location=no,toolbar=yes,toolbarposition=top,disallowoverscroll=yes')
      } catch (error) {
        showAlert(reasonOf(error))
      }
    },
  } satisfies Partial<Lookup>)
  on('runsearch', ({ model, searchText }) => {
    if (model !== SEARCH_MODEL || isEmpty(searchText)) return
    screen.qixinbaosearchText = searchText
    void screen.searchQiXinBao(true)
  })
  if (screen.qixinbaosearchText) void screen.searchQiXinBao(true)
}
