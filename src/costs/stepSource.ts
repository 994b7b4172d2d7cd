import { emit } from '@/app/events'
import type { FeedbackOpener } from '@/onsite/costs'
import type { StepSource } from '@/onsite/step.controller'
import type { Step } from '@/onsite/steps'
import { runAction } from '@/services/action'
import { http } from '@/services/http'

/** A step of the rule that a report runs under. */
export function stepSource({ costItem, feedbackItem }: FeedbackOpener, rule: { id: string }, step: Step, canEdit: boolean): StepSource {
  const ofStep = { feedbackId: feedbackItem.id, ruleId: rule.id, stepId: step.id }
  const storing: StepSource['storing'] = (values) => ({
    path: '/qz/costData/batchUpsert',
    body: values.map((value) => ({ ...ofStep, ...value, acctType: costItem.acctClass, dataDealer: costItem.acctParentId })),
  })
  return {
    key: Object.values(ofStep).join('/'),
    title: step.stepName,
    isReadOnly: !canEdit,
    photos: { module: 'costFeedback', name: feedbackItem.acctAgencyName ?? '' },
    names: { detail: 'stepDetailId', type: 'dataType', value: 'dataContent' },
    dropsZeros: true,
    empty: '该步骤项没有内容，请联系管理员维护',
    details: () => http.get('/qz/costData/queryStepDetail', { headId: step.stepId }),
    saved: () => http.get('/qz/costData/queryAllStepContent', ofStep),
    storing,
    async save(values) {
      const reply = await runAction({
        about: step,
        ...storing(values),
        refused: () => '采集数据上传失败，请联系管理员',
        failed: '数据上传出现系统错误，请联系管理员',
      })
      // Until the server tells more.
      if (reply) step.dataFlag = 'Y'
      return Boolean(reply)
    },
    left: (hasSent) => hasSent && emit('stepDataSubmit'),
  }
}
