import { reactive } from 'vue'
import { showAlert } from '@/app/alert'
import { emit } from '@/app/events'
import type { PageStack } from '@/app/stack'
import type { DateType } from '@/components/fields/dateText'
import { delhtml } from '@/filters'
import { passes, type Check } from '@/forms/checks'
import type { Row } from '@/forms/row'
import type { PhotoListOptions } from '@/photos/photoList.controller'
import { photosArrived } from '@/photos/unsent'
import { runAction } from '@/services/action'
import { writeFlowUp } from '@/services/flowUp'
import type { HttpFailure } from '@/services/http'
import { getlov } from '@/services/lov'
import { runQuery } from '@/services/query'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { bySeq, businessUrl, getExtConfig, type ConfItem } from './crmServer'
import { evaluate, type Published, type Scope } from './expression'
import { recordPickers, type ConfRecord } from './recordPickers'

declare module '@/app/events' {
  interface AppEvents {
    /** A configured form has saved or deleted its record. */
    extSaveRecord: undefined
    extDeleteRecord: { id: string }
  }
}

/** An element of a form, as the CRM web server describes it. */
export interface FormItem extends ConfItem {
  active?: string
  displayName?: string
  required?: string
  readOnly?: string
  placeholder?: string
  click?: string
  focus?: string
  blur?: string
  lovType?: string
  dateType?: DateType
  trueValue?: string
  falseValue?: string
  rowNum?: number | string
  disabled?: string
  moduleName?: string
  newpictureEval?: string
  multiselectEval?: string
  candelnewEval?: string
  candeloldEval?: string
  addcommentsEval?: string
  icon?: string
  invokeMethod?: string
  titleName?: string
  moduleType?: string
}

export interface FormButton {
  label: string
  /** The app's own sign, or the path of a picture. */
  icon: string
  /** What a tap runs. */
  expression: string
  isDimmed?: boolean
}

/** A row of the form, or without one the header of those below it. */
interface FormPart {
  /** Markup. */
  label: string
  row?: Row<ConfRecord>
}

export interface ConfiguredForm {
  state: 'loading' | 'failed' | 'shown'
  record: ConfRecord
  parts: FormPart[]
  photos?: PhotoListOptions
  buttons: FormButton[]
  /** All buttons are shown, not just the first row. */
  isExpanded: boolean
  /** What the texts of the form can show. */
  scope: Scope
  load(): Promise<void>
  run(expression: string): void
}

interface FormOptions {
  /** The stack that carries the form's page. */
  stack: PageStack
  /** The name under which the screen holds the record. */
  itemName: string
  module: string
}

/** The rows of follow-ups that belong to the record, for the texts and the host of the form. */
interface FormHost {
  flowUpList?: object[]
}

const says = (text: string) => (failure: HttpFailure) => text + failure.message

/** The parameter that names the record in the list of its follow-ups. */
const OWNER_IDS: Record<string, string> = { accnt: 'accntId', service: 'serviceId', opty: 'optyId', clue: 'clueId' }

const DEFAULT_ACTIONS: Record<string, { icon: string; expression: string }> = {
  save: { icon: 'check', expression: 'save()' },
  delete: { icon: 'trash', expression: 'delete()' },
  writeFollowUp: { icon: 'edit', expression: 'writeFollowUp()' },
}

const isNew = ({ dataOperationType }: ConfRecord) => dataOperationType === 'new'

/** Builds the form that the CRM web server describes for a module, around a record of the screen. */
export function configuredForm(screen: FormHost & object, { stack, itemName, module }: FormOptions): ConfiguredForm {
  const record = (screen as Record<string, unknown>)[itemName] as ConfRecord
  let checks: Check<ConfRecord>[] = []
  let actions: Record<string, FormItem | undefined> = {}

  async function save() {
    if (!passes(record, checks)) return
    const path = actions.save?.url
    if (!path) return showAlert('保存url不能为空!')
    if (!photosArrived(form.photos?.parentid)) return
    const saved = await runAction({ path: businessUrl(path), body: record, done: '保存成功!', refused: '保存失败!', failed: says('请求失败!') })
    if (!saved) return
    stack.popPage()
    emit('extSaveRecord')
  }

  async function remove() {
    const path = actions.delete?.url
    if (!path) return showAlert('删除url不能为空!')
    if (isNew(record)) return showAlert('新建对象无法删除!')
    const { id } = record
    const deleted = await runAction({ method: 'GET', path: businessUrl(path), body: { id }, refused: '删除失败：', failed: says('请求失败!') })
    if (!deleted) return
    emit('extDeleteRecord', { id })
    showAlert('已删除!')
    stack.popPage()
  }

  async function gotoFollowUp() {
    const type = actions.writeFollowUp?.moduleType ?? ''
    const owner = OWNER_IDS[type]
    const reply = await runQuery<object[]>({
      path: '/mobile/flowUp/queryFlowUpList',
      params: { type, ...(owner && { [owner]: record.id }) },
      refused: '查询失败：',
      failed: says('系统错误!'),
    })
    if (reply) screen.flowUpList = reply.result
  }

  const writeFollowUp = () =>
    writeFlowUp(
      stack,
      { titleName: actions.writeFollowUp?.titleName ?? '', titleVal: String(record.acctName ?? ''), accntId: record.id },
      gotoFollowUp,
    )

  const showMore = () => void (form.isExpanded = !form.isExpanded)

  const published: Published = { getlov, save, delete: remove, writeFollowUp, gotoFollowUp, showMore, ...recordPickers(record) }
  // What is only shown, or decides on what is shown, must not act.
  const scope: Scope = { state: screen, published: { getlov } }
  const holds = (condition: string) => Boolean(evaluate(condition, scope))

  function run(expression: string) {
    try {
      evaluate(expression, { state: screen, published, record })
    } catch (error) {
      reportError(error)
    }
  }

  const isReadOnly = ({ readOnly }: FormItem): boolean => readOnly === 'Y' || (Boolean(readOnly) && readOnly !== 'N' && holds(readOnly!))
  const action = (expression: string | undefined) => (expression ? () => run(expression) : undefined)

  function rowOf(item: FormItem): Row<ConfRecord> {
    const { displayName = '', placeholder, disabled, click, focus, blur } = item
    return {
      label: delhtml(displayName),
      required: item.required === 'Y',
      // A switch is locked by its own condition alone.
      readOnly: item.type !== 'toggle' && (() => isReadOnly(item)),
      disabled: Boolean(disabled) && (() => holds(disabled!)),
      placeholder: placeholder || undefined,
      click: action(click),
      focus: action(focus),
      blur: action(blur),
      ...kindOf(item),
    } as Row<ConfRecord>
  }

  function photosOf(item: FormItem): PhotoListOptions {
    if (!item.moduleName) throw new Error('photos without a module')
    const allows = (condition = 'true') => !isReadOnly(item) && holds(condition)
    return {
      parentid: String(record[item.name ?? ''] ?? ''),
      module: item.moduleName,
      newpicture: allows(item.newpictureEval),
      multiselect: allows(item.multiselectEval),
      candelnew: allows(item.candelnewEval),
      candelold: allows(item.candeloldEval),
      addcomments: allows(item.addcommentsEval),
    }
  }

  function buttonOf({ name = '', displayName = '', icon, invokeMethod }: FormItem): FormButton {
    const standard = DEFAULT_ACTIONS[name]
    return {
      label: displayName,
      icon: icon || (standard?.icon ?? ''),
      expression: standard ? invokeMethod || standard.expression : '',
      isDimmed: name === 'delete' && isNew(record),
    }
  }

  function build(items: FormItem[]) {
    const active = bySeq(items).filter((item) => item.active === 'Y')
    const of = (type: string) => active.filter((item) => item.type === type)
    const rows = active.filter(({ type }) => !['title', 'toolbar', 'picture', 'button'].includes(type))
    const picture = of('picture').at(-1)
    checks = rows
      .filter(({ required }) => required === 'Y')
      .map(({ name, displayName = '' }) => ({ field: name ?? '', text: `${delhtml(displayName)}必输!` }))
    actions = Object.fromEntries(of('button').map((item) => [item.name, item]))
    Object.assign(form, {
      photos: picture && photosOf(picture),
      buttons: of('button').map(buttonOf),
      parts: active
        .filter((item) => item.type === 'title' || rows.includes(item))
        .map((item) => ({ label: item.displayName ?? '', row: item.type === 'title' ? undefined : rowOf(item) })),
      state: 'shown',
    })
  }

  async function load() {
    form.state = 'loading'
    showWaitModal('页面加载中,请稍后')
    const reply = await getExtConfig<FormItem>(module).catch(() => undefined)
    hideWaitModal()
    form.state = 'failed'
    if (!reply) return showAlert('页面加载异常!请重试!')
    if (!Array.isArray(reply)) return showAlert(reply.error)
    try {
      build(reply)
    } catch (error) {
      console.warn(error)
      showAlert('获取页面异常!请重试!')
    }
  }

  const form: ConfiguredForm = reactive({ state: 'loading', record, parts: [], buttons: [], isExpanded: false, scope, load, run })
  void load()
  return form
}

/** The control of an item. What the app doesn't know is a label alone. */
function kindOf({ type, name, lovType = '', dateType = 'date', trueValue = 'Y', falseValue = 'N', rowNum }: FormItem): object {
  switch (type) {
    case 'text':
    case 'address':
      return { kind: type, name }
    case 'number':
      return { kind: type, name, whole: true }
    case 'textarea':
      return { kind: type, name, rowNum: Number(rowNum) || 3 }
    case 'toggle':
      return { kind: type, name, trueValue, falseValue }
    case 'date':
      return { kind: type, name, dateType }
    case 'lov':
      return { kind: type, name, lovType, pickRequired: true }
    default:
      console.warn(`unknown kind of field: ${type}`)
      return { kind: 'show' }
  }
}
