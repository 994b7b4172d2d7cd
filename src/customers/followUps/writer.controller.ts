import { nextTick } from 'vue'
import { showAlert } from '@/app/alert'
import { isPhone } from '@/app/config'
import { getDateForNDaySS, getNowDateLongNoSS } from '@/app/helpers'
import { createStack, type PageStack } from '@/app/stack'
import { root, stillOpen } from '@/app/state'
import { passes } from '@/forms/checks'
import { photosArrived } from '@/photos/unsent'
import { chooseMentioned, tellMentioned } from '@/pickers/mentions'
import { runAction } from '@/services/action'
import { createEvent, type FlowUpModel } from '@/services/flowUp'
import { getId } from '@/services/ids'

interface FlowUp extends FlowUpModel {
  id: string
  dt: string
  description?: string
  /** 'Y': the phone's calendar reminds of it, at `warmDt`. */
  isWarm: 'Y' | 'N'
  warmDt: string
  empId: string
  orgId: string
  postnId: string
  dataOperationType: 'new'
}

export interface FollowUpWriter {
  flowUp: FlowUp
  /** Where the people to mention are chosen. */
  flowUpsNavigator: PageStack
  /** The text has changed; the cursor stands in the field. */
  typed(field: HTMLTextAreaElement, isAdded: boolean): void
  /** The user is back in the field: behind the people he has just mentioned he goes on. */
  resumed(field: HTMLTextAreaElement): void
  saveFlowUp(): Promise<void>
  back(): void
}

export function followUpWriterController(screen: FollowUpWriter): void {
  // Taken now: until this one is saved another writer may have been opened.
  const { flowUpNavigator: below, flowupCallBack: saved } = root
  const { id: empId, org_id: orgId, postn_id: postnId } = root.user
  const isOpen = stillOpen()
  screen.flowUp = Object.assign(root.flowUpModel!, {
    id: getId(), dt: getNowDateLongNoSS(), isWarm: 'Y', warmDt: getDateForNDaySS(1), empId, orgId, postnId, dataOperationType: 'new',
  } as const)
  root.flowUpModel = undefined
  // Whoever was mentioned in a follow-up that was given up hears nothing of this one.
  root.noticePersons = undefined
  const stack = (screen.flowUpsNavigator = createStack())

  /** How much text there was before anybody was chosen. */
  let before: number | undefined

  screen.typed = (field, isAdded) => {
    const { value, selectionStart } = field
    root.curPosition = selectionStart
    // Many keyboards don't tell which key it was.
    if (!isAdded || value[selectionStart - 1] !== '@' || stack.pages.length) return
    screen.flowUp.description = value
    before = value.length
    field.blur()
    chooseMentioned(stack, { mentionedIn: screen.flowUp })
  }

  screen.resumed = async (field) => {
    if (before === undefined) return
    const end = (root.curPosition ?? 0) + screen.flowUp.description!.length - before
    before = undefined
    await nextTick()
    field.setSelectionRange(end, end)
  }

  screen.back = () => {
    root.noticePersons = undefined
    below.popPage()
  }

  screen.saveFlowUp = async () => {
    const { flowUp } = screen
    if (!passes(flowUp, [{ field: 'description', text: '请填写跟进内容！' }]) || !photosArrived(flowUp.id)) return
    const entry = flowUp.description!
    tellMentioned(entry, { note: `[${root.user.name}@了你:]${entry}`, entry, isTyped: true })
    const body = { ...flowUp }
    if (!(await runAction({ path: '/mobile/flowUp/insert', body, refused: '保存失败：', failed: '系统错误!' })) || !isOpen()) return
    below.popPage()
    saved?.()
    const { titleName, titleVal, description, isWarm, warmDt } = body
    if (isWarm === 'Y' && isPhone()) void createEvent(`您的${titleName}<${titleVal}>需要您跟进.`, description!, warmDt)
    showAlert('保存成功!')
  }
}
