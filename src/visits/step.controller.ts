import { onScopeDispose } from 'vue'
import { showAlert } from '@/app/alert'
import { emit, on } from '@/app/events'
import { hasUnsent } from '@/photos/photoList.controller'
import { runAction } from '@/services/action'
import { getId } from '@/services/base'
import { http } from '@/services/http'
import { hideWaitModal, showWaitModal } from '@/services/waitMask'
import type { VisitHeader } from './header.controller'
import { enteredValues, inputsOf, settleDecimal, type Input, type SavedValue, type StepDetail } from './inputs'

export interface StepData {
  state: 'loading' | 'failed' | 'shown'
  stepDetailList: Input[]
  ItemPageIsReadOnly: boolean
  initStepDetail(): Promise<void>
  submitVisitData(): Promise<void>
}

/** The values of one step of a visit. */
export function visitDailyStepController(screen: StepData & VisitHeader): void {
  const { kind, visitData, visitStepList, dailyStepItem: step } = screen
  const assistId = kind.assistId(screen)
  const ofStep = { ...(assistId && { assistId }), visitId: visitData.id, visitSetId: visitStepList?.id, visitStepId: step.id }
  const photos = () => screen.stepDetailList.filter((input) => input.kind === '拍照')

  /**
   * Shows nothing before the saved values are here: a save would store them a second time, and photos
   * would hang on ids that are about to change.
   */
  async function initStepDetail() {
    screen.state = 'loading'
    showWaitModal()
    const replies = await Promise.all([
      http.get<StepDetail[] | null>('/qz/visitStepDetail/queryAll', { headId: step.stepId }),
      http.get<SavedValue[] | null>('/qz/visitDailyData/queryAllStepContent', ofStep),
    ]).catch(() => undefined)
    hideWaitModal()
    if (!replies?.every(({ success }) => success)) {
      screen.state = 'failed'
      return showAlert('系统错误！')
    }
    const [details, saved] = replies
    screen.stepDetailList = inputsOf(details.result ?? [], saved.result ?? [], getId)
    screen.state = 'shown'
  }

  async function submitVisitData() {
    if (screen.ItemPageIsReadOnly) return showAlert('当前处于只读状态，不可编辑')
    const unsent = photos().map(({ id }) => hasUnsent(id))
    if (unsent.includes('sending')) return showAlert('图片正在上传中')
    if (unsent.includes('failed')) return showAlert('有照片未上传，请点击照片重试或删除后再提交')
    // Where a tap on the button leaves the cursor in its field, nobody has looked at the number yet.
    const decimals = screen.stepDetailList.filter((input) => input.kind === '小数')
    if (!decimals.every(settleDecimal)) return

    const { acctType, dataDealer } = visitData
    const values = enteredValues(screen.stepDetailList).map((value) => ({ ...ofStep, ...value, acctType, dataDealer }))
    if (!values.length) return showAlert('未采集数据或者图片正在上传中')
    const saved = await runAction({
      path: '/qz/visitDailyData/batchUpsert',
      body: values,
      refused: () => '采集数据上传失败，请联系管理员',
      failed: '数据上传出现系统错误，请联系管理员',
    })
    if (!saved) return
    screen.currentItemNavigator.popPage()
    showAlert('提交数据成功')
  }

  Object.assign(screen, {
    state: 'loading',
    stepDetailList: [],
    ItemPageIsReadOnly: kind.isFinished(screen) || screen.security !== 'my',
    initStepDetail,
    submitVisitData,
  } satisfies StepData)

  on('imageSuccessfulSave', (payload) => {
    const id = payload.replace(/\+[GSE]$/, '')
    const input = photos().find((photo) => photo.id === id)
    if (input) input.value = payload === id ? 'Y' : ''
  })
  onScopeDispose(() => emit('stepDataSubmit'))
  void initStepDetail()
}
