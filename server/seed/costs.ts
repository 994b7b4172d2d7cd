/*
 * Turns the rules above the seeder into costRule and visitStepDetail rows, then writes
 * applications for paid activities at shops and KA stores. An application whose activity has ended
 * also gets a feedback, with one costData row for each detail of the mandatory steps and an image
 * for each photo. Rules come first, because feedbacks look up their steps and details. Accounts
 * must already be stored.
 */
import type { Seeder } from './world.ts'

/**
 * The two numbers are start and end in days from today, negative for the past. Only the last
 * activity is still running: it began 8 days ago and ends in 25.
 */
const ACTIVITIES = [
  ['春节堆头陈列', '陈列', '堆头', -80, -50],
  ['开学季买赠', '促销', '买赠', -30, -12],
  ['端架包柱', '陈列', '端架', -8, 25],
] as const

/** What is asked of a report: by the item that is paid for, its steps with '*' for those that must be done, and their details. */
const RULES: Record<string, Record<string, string[]>> = {
  陈列费: {
    '*陈列照片': ['Photo:陈列全景照片', 'Judge:是否按申请位置陈列'],
    陈列情况: ['Check:价格标签齐全', 'Score:陈列饱满度,1,2,3,4,5', 'Amount:排面数', 'Decimal:陈列面积（平方米）', 'Text:陈列位置', 'LongText:情况说明'],
  },
  促销费: {
    '*促销执行': ['Photo:促销现场照片', 'Check:促销海报已张贴', 'Judge:赠品是否充足'],
    销售情况: ['Amount:当日销量（箱）', 'LongText:顾客反映'],
  },
}

/**
 * Answers by kind of detail. Only mandatory steps are answered, and these hold just the three
 * kinds listed; a mandatory step with another kind would need an entry here, or its dataContent
 * would be undefined.
 */
const VALUES: Record<string, unknown> = { Check: 'Y', Judge: 'Y', Photo: 'Y' }

/** What the firm pays for at outlets, and what was reported of it. */
export const costs: Seeder = ({ store, day, past, between, samplePhoto }) => {
  const rules = Object.entries(RULES).map(([subjectName, steps], at) => ({
    id: `RULE-${at + 1}`,
    subjectName,
    marketingCenter: 'NormalSalesCenter',
    steps: Object.entries(steps).map(([name, details], number) => {
      // Built from the positions of rule and step, so reordering RULES changes the ids. The second
      // step of the first rule is cost-1-2.
      const stepId = `cost-${at + 1}-${number + 1}`
      details.forEach((text, seq) => {
        // Only the part up to a second colon is kept as prompt. The choices of a Score stay in the
        // prompt, separated by commas.
        const [content, prompt] = text.split(':')
        store.put('visitStepDetail', { id: `${stepId}-${seq}`, headId: stepId, content, prompt, seq })
      })
      // A step has two ids: stepId is what the details carry as headId, while the prefixed id is
      // what costData refers to. The leading asterisk becomes requiredFlag and is taken off the
      // name.
      return { id: `RULE-${stepId}`, stepId, stepName: name.replace('*', ''), requiredFlag: name.startsWith('*') ? 'Y' : 'N' }
    }),
  }))
  for (const rule of rules) store.put('costRule', rule)
  // Read only now, since building the rules above is what stores these details.
  const details = store.list('visitStepDetail')
  const photo = samplePhoto('cost')

  const shops = store.list('account').filter(({ acctType }) => acctType === 'Store').slice(0, 200)
  const kaStores = store.list('account').filter(({ acctType }) => acctType === 'KAStore')
  ;[...shops, ...kaStores].forEach((outlet, at) => {
    const { id: linkStoreId, postnId, orgId, createdBy, province, city, district, acctName: acctAgencyName } = outlet
    const dealer = store.get('account', outlet.acctParentId)
    // Outlets at even places get all three activities, those at odd places skip the first. The
    // number restarts at 0 after the cut, so ids still end in 1, 2 and so on.
    ACTIVITIES.slice(at % 2).forEach(([activityName, activityType, activitySubType, start, end], number) => {
      const id = `FY${String(at + 1).padStart(4, '0')}${number + 1}`
      // Must equal a key of RULES, as the lookup below takes a match for granted: "陈列" leads to
      // "陈列费".
      const subjectName = `${activityType}费`
      const rule = rules.find((one) => one.subjectName === subjectName)!
      const [activityStartDate, activityEndDate] = [day(start), day(end)]
      store.put('costApply', {
        id, activityName, activityType, activitySubType, activityStartDate, activityEndDate, subjectName, salesCenter: 'NormalSalesCenter',
        // Of what is to come not everything has been approved yet.
        status: end > 0 && at % 9 === 4 ? '待审批' : '通过',
        bigRegion: '江苏大区', region: outlet.orgName, province, city, district, address: outlet.address, terminalType: outlet.terminalType,
        linkStoreId, storeCode: outlet.acctCode, acctAgencyName, acctClass: outlet.acctType,
        acctParentId: dealer?.id, acctCode: dealer?.acctCode, acctParentName: dealer?.acctName,
        fstName: outlet.primaryPostnEmpName, fstContactName: outlet.fstContactName, fstContactPhone: outlet.fstContactPhone,
        activityComments: activityType === '陈列' ? '主通道陈列，保持满陈列' : '满赠活动，赠完即止', verificationWay: '货补',
        ...(activityType === '陈列' ? { displayAmount: 2, displayType: activitySubType, displayArea: 3, displayExpense: 800 } : { bugQuantity: 10, giftQuantity: 1 }),
        fkActivityId: `FK-JH${number + 1}`, fkApplyId: `FK-${id}`,
      })
      // A running activity has an application but no report yet.
      if (end > 0) return

      // The minute is fixed at 20 because endDate is made by replacing ":20:" with ":45:", which
      // ends the report 25 minutes after its start.
      const created = past(-end, `${between(10, 16)}:20`)
      const owner = { postnId, orgId, createdBy, created }
      // Keeps the digits of the application, so FY00011 is answered by FK00011.
      const feedbackId = `FK${id.slice(2)}`
      store.put('costFeedback', {
        id: feedbackId, ...owner, applyId: id, applyName: activityName, storeId: linkStoreId, acctAgencyName, empName: outlet.primaryPostnEmpName,
        status: 'FeedbackOver', feedbackType: 'Daily', visitId: '', ruleId: rule.id, startDate: created, endDate: created.replace(':20:', ':45:'),
        dataDealer: dealer?.id, acctType: outlet.acctType,
      })
      for (const step of rule.steps.filter(({ requiredFlag }) => requiredFlag === 'Y')) {
        for (const detail of details.filter(({ headId }) => headId === step.stepId)) {
          const value = `${feedbackId}-${detail.id}`
          store.put('costData', {
            id: value, ...owner, feedbackId, ruleId: rule.id, stepId: step.id, stepDetailId: detail.id, dataType: detail.content,
            dataContent: VALUES[String(detail.content)],
          })
          if (detail.content === 'Photo') store.put('image', { id: `IMG-${value}`, ...owner, module: 'costFeedback', parentid: value, url: photo })
        }
      }
    })
  })
}
