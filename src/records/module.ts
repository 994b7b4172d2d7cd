/**
 * A record module: the list of a menu item and the form of one of its records. One description draws both, and the
 * form works alike however it was opened: from its list, by "+" in the main toolbar, or by the page of another record.
 *
 *     // src/customers/leads/leads.ts
 *     export const leads: RecordModule<Lead> = {
 *       menu: 'clue', record: 'clueItem', page: 'html/clue/clue.item', created: 'rightplusmenuNewClue',
 *       list: { path: '/mobile/clue/queryByExamplePage', searchModel: 'clueList', lines: (row) => [row.name ?? '', row.address ?? ''] },
 *       title: '线索详情',
 *       fresh: () => ({ followStatus: '新建', orgId: root.user.org_id }),
 *       rows: ({ recordNavigator }) => [{ kind: 'text', name: 'name', label: '线索名称', required: true }],
 *       checks: [{ field: 'name', text: '请输入线索名称!' }],
 *       save: { ...SAVE, path: '/mobile/clue/clueInsertOrUpdate' },
 *       remove: { ...REMOVE, path: '/mobile/clue/deleteById' },
 *       // Only where there is more to do than to delete and save:
 *       actions: (form) => [{ text: '打电话', run: () => dial(form.record.mobilePhone), always: true }, form.removes(), form.saves()],
 *     }
 *
 *     // src/customers/leads/routes.ts
 *     const load = async () => (await import('./leads')).leads
 *     export const routes: Routes = { 'html/clue/clue': listOf(load), 'html/clue/clue.item': formOf(load) }
 *
 * A second edition of a module spreads the first one and says where it differs. `form.does` makes the button of any further
 * request about the record. With `tabs` the form is one of several pages, `records/ModuleTab.vue`. What needs more than a
 * description puts `ModuleList` or `ModuleForm` into a page of its own and fills their slots.
 */
import { toRaw } from 'vue'
import { showAlert } from '@/app/alert'
import { on } from '@/app/events'
import { isEmpty } from '@/app/helpers'
import type { PageFor } from '@/app/pages'
import { createStack, type OpenPage, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import type { Line } from '@/components/rowLines'
import type { DetailTab } from '@/components/tabs/DetailTabs.vue'
import type { Action } from '@/forms/actions'
import { passes, type Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import { BasicListController, type ListScreen } from '@/lists/basic'
import type { HeaderView } from '@/lists/popovers'
import { closeToolbarPopovers } from '@/navigation/header'
import { returnTo } from '@/navigation/menus'
import type { NewEvent } from '@/navigation/newRecords'
import { photosArrived } from '@/photos/unsent'
import { runAction, type ServerAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { pageInfo, spliceOne, type PageInfo } from '@/services/page'
import type { DiscussedKind } from './discussions'
import './openDetail'

export interface ModuleRecord {
  id?: string
  /** 'new' until the server has it. */
  dataOperationType?: string
  /** The position that looks after it. */
  postnId?: string
}

/** What nearly all modules say of a save and a deletion. */
export const SAVE = { done: '保存成功!', refused: '保存失败:', failed: '系统错误！' }
export const REMOVE = { done: '已删除', refused: '删除失败：', failed: '系统错误!' }

type Request = Pick<ServerAction, 'path' | 'done' | 'refused' | 'failed'>

/** A further request about the record, with the button for it. */
export interface Deed<R extends object> extends Request, Pick<Action, 'text' | 'question' | 'disabled' | 'visible' | 'main' | 'always'> {
  /** Sent in place of the record. */
  body?: (record: R) => object
  /** Goes on although the form would not pass its checks. */
  unchecked?: true
  /** It leads elsewhere: what was typed is saved before. */
  keeps?: true
  /** What follows, in place of going back to the list. */
  then?: (reply: Envelope<R>) => unknown
}

export interface RecordModule<R extends ModuleRecord> {
  /** The code of the menu item: a form without a list below it leads there. */
  menu: string
  /** The field in which list and form hold the record, for the pages that lie over them. */
  record: string
  /** The page of the form. */
  page: PageFor
  /** The event by which "+" and other modules hand a record to the form. */
  created?: NewEvent
  list: {
    path: string
    params?: Record<string, unknown>
    searchModel: string
    /** Header views in place of those of the menu item; a list over another record names itself by the only one. */
    views?: HeaderView[]
    /** The search also offers the business-information lookup. */
    lookup?: true
    /** Tabs above the rows, and the filter that each sets: its text, unless `value` says otherwise. The first one is open. */
    tabs?: { texts: readonly string[]; param: string; value?: (text: string) => string }
    lines(row: R): Line[]
    /** What "+" does, where it doesn't simply open an empty form. */
    create?: (list: ModuleList<R>) => unknown
  }
  title: string | ((record: R) => string)
  /** What kind of record is discussed in the forum; the form of a stored one then has the menu for it. */
  discussed?(record: R): DiscussedKind
  /** A new record: of the list, or of "+", where no list lies below. */
  fresh(from: 'list' | 'plus'): R
  /** A record that another page has left for the form, whichever it was opened with. */
  waiting?(): R | undefined
  /** Its list asks the server for changed records too: they may belong to another tab or day. */
  reloads?: true
  /** The record can only be looked at. Asked when it is opened, not while it is edited. */
  locked?(record: R): boolean
  /** Runs for each record that the form gets. */
  opened?(form: ModuleForm<R>): void
  rows(form: ModuleForm<R>): Rows<R>
  checks: readonly Check<R>[]
  save: Request
  /** Runs once the server has taken the record. */
  saved?(record: R, isNew: boolean): void
  /** Missing where records can't be deleted. */
  remove?: Request & Pick<Deed<R>, 'body'>
  /** The buttons at the foot; by default to delete and to save. */
  actions?(form: ModuleForm<R>): Action[]
  tabs?(form: ModuleForm<R>): DetailTab[]
  /** How many of them stand side by side. */
  tabnum?: number
  /** For `openDetail`: where another screen leaves what is to run, in place of the messages, once the record has changed. */
  callback?: 'initContactCallback' | 'initStoreCallback' | 'initAgrCallback'
}

/** A form alone, for records that only other pages open. */
export type FormKind<R extends ModuleRecord> = Omit<RecordModule<R>, 'list'>

export interface ModuleList<R extends object> extends ListScreen {
  records: PageInfo<R>
  listNavigator: PageStack
  /** What the form that lies on the list's stack tells it. */
  opener: Opener
  /** The tab that is open. */
  listTab: number
  selectTab(tab: number): void
  /** Opens the form with a new record; `more` is filled in already. */
  openNew(more?: Partial<R>): void
}

/** A list of another make offers the same to have such forms over it. */
export interface Opener {
  stack: PageStack
  /** Loads the list anew; all of it, where a new record may not be among what it was narrowed to. */
  reload(isNew?: boolean): void
  removed(id: unknown): void
  /** "+" was used on it. */
  hasCreated?: boolean
  /** A new record may have been stored: no answer came. */
  mayHaveNew?: boolean
}

/** Loaded anew, a list shows a record that was stored without an answer as it would any new one. */
export function showsUnansweredNew(screen: Pick<ListScreen, 'reload'> & { opener: Opener }): void {
  const { reload, opener } = screen
  screen.reload = () => {
    const { mayHaveNew } = opener
    opener.mayHaveNew = false
    if (mayHaveNew) opener.reload(true)
    else reload()
  }
}

export function moduleListController<R extends ModuleRecord>(screen: ModuleList<R>, module: RecordModule<R>): void {
  const { path, params, searchModel, views, tabs, create } = module.list
  const filter = (tab: number) => tabs && { [tabs.param]: tabs.value?.(tabs.texts[tab]!) ?? tabs.texts[tab] }
  // Tabs without one for all are kinds of records: a new one is of the kind that is open.
  const all = tabs?.texts.indexOf('全部') ?? -1
  const stack = createStack()
  Object.assign(screen, {
    records: pageInfo<R>(path, { ...params, ...filter(0) }),
    listTab: 0,
    listNavigator: stack,
    opener: {
      stack,
      reload(isNew) {
        if (isNew) screen.records.params = { ...params, ...(tabs && { [tabs.param]: screen.records.params[tabs.param] }) }
        if (isNew && all >= 0) screen.selectTab(all)
        else screen.initData()
      },
      removed: (id) => void (screen.records = spliceOne(screen.records, id)),
    },
    selectTab(tab) {
      screen.listTab = tab
      Object.assign(screen.records.params, filter(tab))
      screen.initData()
    },
    openNew: (more) => screen.gotoItemPage(stack, { ...module.fresh('list'), ...more }),
  } satisfies Partial<ModuleList<R>>)
  BasicListController(screen, {
    currentDataVar: 'records', currentItemDataVar: module.record as 'records', currentsearchModel: searchModel, ItemPagePath: module.page, views,
  })
  screen.newItemPage = () => {
    closeToolbarPopovers()
    screen.opener.hasCreated = true
    if (create) create(screen)
    else screen.openNew()
  }
  showsUnansweredNew(screen)
  screen.initData()
}

export interface ModuleForm<R extends object> {
  /** The row of the list itself: what is typed shows there at once. */
  record: R
  /** The server doesn't have it yet. */
  isNew: boolean
  /** The list that the form was opened from. */
  list: Opener | undefined
  ItemPageIsReadOnly: boolean
  /** What the form offers to choose from opens here. */
  recordNavigator: PageStack
  rows(): Rows<R>
  actions(): Action[]
  /** Goes back to where the form was opened. */
  leave(): void
  does(deed: Deed<R>): Action
  saves(text?: string): Action
  /** Saves what was typed since the record was opened, and stays. False when that doesn't succeed. */
  keepTyped(): Promise<boolean>
  removes(): Action
}

/** Records as the server has them. A list keeps its row with what was typed into it, and the form may open on it again. */
const asStored = new WeakMap<object, string>()

/** `place` is the page that the form lies on; below one without a stack there is no list. */
export function moduleFormController<R extends ModuleRecord>(
  screen: ModuleForm<R> & Partial<Pick<ModuleList<R>, 'opener'>>, module: FormKind<R>, place: OpenPage = {},
): void {
  const { stack } = place
  const { record: field, callback, checks, created } = module
  const fields = screen as unknown as Record<string, R | undefined>
  // A list further down is not the one that this record belongs to.
  const list = screen.opener?.stack === stack ? screen.opener : undefined
  const isOpen = stillOpen()
  // Taken now: it is meant for this opening alone.
  const changed = callback && root[callback]
  if (callback) root[callback] = undefined

  const markStored = (record: R) => void asStored.set(toRaw(record), JSON.stringify(record))
  function takeStored(record: R, { result }: Envelope<R>) {
    Object.assign(record, result, { dataOperationType: '' })
    markStored(record)
  }

  function begin(record: R) {
    const isNew = !record.id || record.dataOperationType === 'new'
    Object.assign(screen, { record, [field]: record, isNew, ItemPageIsReadOnly: module.locked?.(record) ?? false })
    module.opened?.(screen)
    if (!asStored.has(toRaw(record))) markStored(record)
  }

  async function run({ path, done, refused, failed, body, then }: Partial<Deed<R>> & Request, method: 'GET' | 'POST' = 'POST') {
    const { record, isNew } = screen
    const unsure = () => void (isNew && list && (list.mayHaveNew = true))
    const reply = await runAction<R>({ method, path, refused, failed, unsure, about: record, body: body?.(record) ?? record })
    if (reply && list) list.mayHaveNew = false
    if (!reply || !isOpen()) return
    if (then) {
      if (done) showAlert(done)
      return then(reply)
    }
    const isGone = method === 'GET'
    // Given to a colleague it may not be one of the list's any more.
    const isHandedOn = record.postnId !== (JSON.parse(asStored.get(toRaw(record)) ?? '{}') as R).postnId
    if (!isGone) {
      takeStored(record, reply)
      module.saved?.(record, isNew)
    }
    if (changed) {
      Object.assign(root, { [field]: isGone ? undefined : record })
      changed()
    } else if (isGone) list?.removed(record.id)
    else if (isNew || isHandedOn || module.reloads) list?.reload(isNew)
    screen.leave()
    if (done && !changed) showAlert(done)
  }

  const isReady = () => passes(screen.record, checks) && photosArrived(screen.record.id)

  Object.assign(screen, {
    list,
    recordNavigator: createStack(),
    leave() {
      if (!stack) returnTo(module.menu)
      else if (stack.pages.at(-1) === place) stack.popPage()
    },
    does: ({ text, question, disabled, visible, main, always, ...deed }) => ({
      text, question, disabled, visible, main, always,
      run: async () => (deed.unchecked || isReady()) && (!deed.keeps || (await screen.keepTyped())) && run(deed),
    }) as Action,
    saves: (text = '提交保存') => ({
      text,
      main: true,
      run() {
        if (!isReady()) return undefined
        // Kept for every attempt: where an answer is lost there is still only one record.
        screen.record.id ||= getId()
        return run(module.save)
      },
    }),
    async keepTyped() {
      const { record } = screen
      if (JSON.stringify(record) === asStored.get(toRaw(record))) return true
      const { path, refused, failed } = module.save
      const reply = passes(record, checks) && (await runAction<R>({ path, refused, failed, about: record, body: record }))
      if (reply) takeStored(record, reply)
      return Boolean(reply)
    },
    removes: () => ({
      text: '删除', question: '你确定要删除该记录吗？', disabled: screen.isNew, run: () => run({ body: ({ id }) => ({ id }), ...module.remove! }, 'GET'),
    }),
    actions: () => module.actions?.(screen) ?? [screen.removes(), screen.saves()],
  } satisfies Partial<ModuleForm<R>>)
  const given = module.waiting?.() ?? (stack && fields[field])
  begin(isEmpty(given) ? module.fresh(stack ? 'list' : 'plus') : given!)
  const rows = module.rows(screen)
  screen.rows = () => rows
  if (created && !stack) on(created, (record) => record && begin(record as R))
}
