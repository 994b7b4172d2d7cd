import { emit } from '@/app/events'
import type { StepSource } from '@/onsite/step.controller'
import { runAction } from '@/services/action'
import { http } from '@/services/http'
import type { OpenVisit, Step } from './records'
import { isFinished } from './rules'

/** A step of a visit's requirement set. */
export function stepSource(screen: OpenVisit, step: Step): StepSource {
  const { kind, visitData, visitStepList } = screen
  const { id: visitId, acctType, dataDealer, dotName } = visitData
  const assistId = kind.assistId(screen)
  const ofStep = { ...(assistId && { assistId }), visitId, visitSetId: visitStepList?.id, visitStepId: step.id }
  const { stored, ...ways } = kind.step
  const storing: StepSource['storing'] = (values) => ({
    path: '/qz/visitDailyData/batchUpsert',
    body: values.map((value) => ({ ...ofStep, ...value, acctType, dataDealer })),
  })
  return {
    ...ways,
    key: Object.values(ofStep).join('/'),
    title: step.stepName,
    isReadOnly: isFinished(screen) || screen.security !== 'my',
    photos: { module: 'visitExecuteDetail', name: dotName },
    details: () => http.get('/qz/visitStepDetail/queryAll', { headId: step.stepId }),
    saved: () => http.get('/qz/visitDailyData/queryAllStepContent', ofStep),
    storing,
    async save(values) {
      const reply = await runAction({
        about: step,
        ...storing(values),
        refused: () => '采集数据上传失败，请联系管理员',
        failed: '数据上传出现系统错误，请联系管理员',
      })
      if (!reply) return false
      // Until the server tells more.
      step.dataFlag = 'Y'
      return stored ? stored(screen) : true
    },
    left: () => emit('stepDataSubmit'),
  }
}
