import { markRaw, onScopeDispose } from 'vue'
import { agreed, showAlert } from '@/app/alert'
import { on } from '@/app/events'
import type { PageStack } from '@/app/stack'
import { stillOpen } from '@/app/state'
import { ownerState, type PhotoOwner } from '@/photos/outbox'
import { photosArrived } from '@/photos/unsent'
import type { Envelope } from '@/services/http'
import { getId } from '@/services/ids'
import { hasList } from '@/services/lov'
import { notes } from '@/services/notes'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import { enteredValues, inputsOf, wasJustCleared, type Input, type SavedValue, type StepDetail, type ValueNames } from './inputs'

type Values = ReturnType<typeof enteredValues>

/** A step whose values are collected: where they come from and go to. */
export interface StepSource {
  /** Tells the step from all others that the user records. */
  key: string
  title: string
  isReadOnly: boolean
  /** The group that its photos are filed under, and the name that is stamped on them. */
  photos: { module: string; name: string }
  /** Where the saved records are no values of a visit. */
  names?: ValueNames
  /** A count begins with no 0, and a 0 by itself is none. */
  dropsZeros?: true
  /** Asked before the values are sent. */
  question?: string
  /** What a photo counts as while there is none. With a value it is always sent. */
  noPhoto?: 'N'
  /** Said of a step that asks for nothing; the screen then closes. */
  empty?: string
  details(): Promise<Envelope<StepDetail[] | null>>
  saved(): Promise<Envelope<SavedValue[] | null>>
  /** The request that stores values. */
  storing(values: Values): PhotoOwner
  /** Stores the values and answers whether it could. */
  save(values: Values): Promise<boolean>
  /** Runs when the screen is left, with whether something was sent: the server may have what only its answer got lost of. */
  left(hasSent: boolean): void
}

/** What the screen of a step reads from the one that opened it. */
export interface StepOpener {
  stepSource: StepSource
  /** The stack that the screen lies on. */
  currentItemNavigator: PageStack
}

export interface StepData {
  state: 'loading' | 'failed' | 'shown'
  stepDetailList: Input[]
  ItemPageIsReadOnly: boolean
  initStepDetail(): Promise<void>
  submitVisitData(): Promise<void>
}

/** The rows of photos that the server may not know, by step and detail: their photos hang on them from the moment they are taken. */
const photoRows = notes<Record<string, Pick<Input, 'id' | 'value' | 'wasShown'>>>('photoRows')

/** The values of one step. */
export function visitDailyStepController(screen: StepData & StepOpener): void {
  const { stepSource: source } = screen
  const { noPhoto = '' } = source
  const isOpen = stillOpen()
  let hasSent = false
  const photos = () => screen.stepDetailList.filter((input) => input.kind === '拍照')
  const keepPhotos = () => {
    const rows = photos().map(({ stepDetailId, id, value }) => [stepDetailId, { id, value, wasShown: true }])
    if (rows.length && !source.isReadOnly) void photoRows.write(source.key, Object.fromEntries(rows))
  }

  /**
   * Shows nothing before the saved values are here: a save would store them a second time, and photos
   * would hang on ids that are about to change.
   */
  async function initStepDetail(): Promise<void> {
    screen.state = 'loading'
    showWaitModal()
    // Without the value lists no input would be known by its kind.
    const lists = hasList('lov')
    const replies = await Promise.all([source.details(), source.saved()]).catch(() => undefined)
    const hasKinds = await lists
    hideWaitModal()
    if (!hasKinds || !replies?.every(({ success }) => success)) {
      screen.state = 'failed'
      return showAlert('系统错误！')
    }
    const [details, saved] = replies
    if (source.empty && !details.result?.length) {
      showAlert(source.empty)
      if (isOpen()) screen.currentItemNavigator.popPage()
      return
    }
    const kept = await photoRows.read(source.key)
    screen.stepDetailList = inputsOf(details.result ?? [], saved.result ?? [], getId, source.names)
    for (const photo of photos()) {
      if (photo.dataOperationType === 'new') {
        Object.assign(photo, kept?.[photo.stepDetailId])
        photo.owner = markRaw(source.storing(enteredValues([{ ...photo, value: 'Y' }], source.names)))
      }
      photo.value ||= noPhoto
    }
    keepPhotos()
    screen.state = 'shown'
  }

  /** The rows that were stored with their first photo: inserted again they would be refused. The server tells where that got no answer. */
  async function storedPhotos(): Promise<Set<string> | undefined> {
    const ids = photos().map(({ id }) => id)
    if (!ids.some((id) => ownerState(id) === 'unsure')) return new Set(ids.filter(ownerState))
    showWaitModal()
    const saved = await source.saved().catch(() => undefined)
    hideWaitModal()
    return saved?.success ? new Set(saved.result?.map(({ id }) => id)) : undefined
  }

  async function submitVisitData() {
    if (screen.ItemPageIsReadOnly) return showAlert('当前处于只读状态，不可编辑')
    // Asked about before the question: its answer takes its time.
    if (screen.stepDetailList.some(wasJustCleared)) return
    if (source.question && !(await agreed(source.question))) return
    if (!photosArrived(...photos().map(({ id }) => id))) return
    const stored = await storedPhotos()
    if (!stored) return showAlert('系统错误！')
    const inputs = screen.stepDetailList.map((input) => (stored.has(input.id) ? { ...input, dataOperationType: 'old' as const } : input))
    const values = enteredValues(inputs, source.names)
    if (!values.length) return showAlert('未采集数据或者图片正在上传中')
    hasSent = true
    if (!(await source.save(values))) return
    // One without a value may still have photos that could not be shown.
    if (photos().every(({ value }) => value)) void photoRows.drop(source.key)
    if (isOpen()) screen.currentItemNavigator.popPage()
    showAlert('提交数据成功')
  }

  Object.assign(screen, {
    state: 'loading',
    stepDetailList: [],
    ItemPageIsReadOnly: source.isReadOnly,
    initStepDetail,
    submitVisitData,
  } satisfies StepData)

  on('imageSuccessfulSave', (payload) => {
    const id = payload.replace(/\+[GSE]$/, '')
    const input = photos().find((photo) => photo.id === id)
    if (!input) return
    input.value = payload === id ? 'Y' : noPhoto
    hasSent ||= Boolean(input.owner)
    keepPhotos()
  })
  onScopeDispose(() => source.left(hasSent))
  void initStepDetail()
}
