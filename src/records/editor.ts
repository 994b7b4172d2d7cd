import { watch, watchEffect } from 'vue'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import type { PageData } from '@/app/state'
import type { Action } from '@/forms/actions'
import { passes, type Check } from '@/forms/checks'
import type { Rows } from '@/forms/row'
import type { Product } from '@/goods/products'
import type { PhotoListOptions } from '@/photos/photoList.controller'
import { photosArrived } from '@/photos/unsent'
import { runAction, type ServerAction } from '@/services/action'
import type { AtAccount, Collected, CollectedAt, CollectingOpener, OfRecord } from './collecting'

/**
 * The page of something recorded at an account. `RecordPage` shows it, and this is all that one kind of
 * record says of itself:
 *
 *     const devices: RecordEditor<Device> = {
 *       title: '设备详情', kind: 'device',
 *       rows: () => [{ kind: 'text', name: 'counts', label: '数量' }],
 *       counts: ['counts'],
 *       checks: [{ field: 'counts', text: '数量输入错误' }],
 *       photos: { module: 'devicePhotos' },
 *       save: { path: '/qz/collectInfo/update', done: '修改成功!', refused: because('修改失败'), failed: '修改失败' },
 *     }
 */
export interface RecordEditor<R extends object> {
  title: string
  /** By this the opener knows which list to ask for anew. */
  kind: Collected
  /** Makes a new record. Without it the page edits the one that it was opened with. */
  fresh?(at: CollectedAt): R
  rows(screen: RecordScreen<R>): Rows<R>
  /** Fields of the rows that are counted between minus and plus. */
  counts?: readonly (keyof R)[]
  /** Fields that follow from others at all times. */
  derive?(record: R): Partial<R>
  /** What a change of a field does to others. */
  changed?: Partial<Record<keyof R, (record: R) => void>>
  /** What the record takes over from a product that was chosen for it. */
  take?(product: Product): Partial<R>
  checks?: readonly Check<R>[]
  /** The photo group. Photos are taken with a new record, and looked at afterwards. */
  photos?: Pick<PhotoListOptions, 'module' | 'onlyfront'>
  /** The button that leaves without saving, where there is one beside the arrow. */
  leave?: '取消' | '返回'
  /** Without it the record can only be looked at. */
  save?: Deed
  remove?: Deed
}

/** A request that ends the page once it is accepted. */
type Deed = Pick<ServerAction, 'path' | 'done' | 'refused' | 'failed'>

export interface RecordScreen<R extends object> extends CollectingOpener {
  record: R
  /** Where what the form offers to choose from opens. */
  formNavigator: PageStack
  /** As the account was opened; a new record can always be filled in. */
  ItemPageIsReadOnly: boolean
  actions: Action[]
  /** Goes back without saving. */
  leave(): void
  photos: PhotoListOptions | undefined
}

/** A new record is opened with the account alone. */
export type Opened<R extends object> = PageData<AtAccount & Partial<OfRecord<R>>>

/** How photos are taken with a new record. */
const TAKEN = { isnewmode: true, newpicture: true, multiselect: true, candelnew: true, candelold: true, onlycamera: true }

export function recordController<R extends object>(screen: RecordScreen<R> & Opened<R>, editor: RecordEditor<R>): void {
  const { fresh, derive, changed, take, save, remove, leave } = editor
  const { accntItem, record } = screen.pageData
  // A copy: what is not saved must not show in the list.
  screen.record = fresh ? fresh(accntItem) : { ...record! }
  screen.formNavigator = createStack()
  screen.ItemPageIsReadOnly = !fresh && (Boolean(screen.ItemPageIsReadOnly) || !save || screen.security !== 'my')

  const parentid = idOf(screen.record).id
  screen.photos = editor.photos && { ...editor.photos, parentid, moulename: accntItem.acctName, ...(fresh && TAKEN) }

  // At once: a save may follow the last key.
  const sync = { flush: 'sync' } as const
  if (derive) watchEffect(() => void Object.assign(screen.record, derive(screen.record)), sync)
  for (const [name, then] of Object.entries(changed ?? {}) as [keyof R, (record: R) => void][]) {
    watch(() => screen.record[name], () => then(screen.record), sync)
  }
  if (take) on('addProduct', ([product]) => product && Object.assign(screen.record, take(product)))

  screen.leave = () => screen.currentItemNavigator.popPage()
  const end = async (deed: Deed, request: Partial<ServerAction>) => {
    if (await runAction({ ...deed, ...request, about: screen.record })) screen.addBack(editor.kind)
  }
  const actions: Action[] = []
  if (leave) actions.push({ text: leave, run: screen.leave })
  if (remove) actions.push({ text: '删除', question: '你确定要删除吗？', run: () => end(remove, { method: 'GET', body: idOf(screen.record) }) })
  if (save) actions.push({ text: '提交', run: () => passes(screen.record, editor.checks ?? []) && photosArrived(parentid) && end(save, { body: screen.record }) })
  // An account that is closed to changes locks what is typed, not the user's own records.
  screen.actions = fresh || screen.security === 'my' ? actions.map((action) => ({ ...action, always: true })) : []
}

const idOf = (record: object) => ({ id: (record as { id?: string }).id })
