/*
 * Stores four projects, a member record for each person in them and a record for each of their
 * tasks. PROJECTS and TASKS are matched by position only, so a row added to or moved in one needs
 * the same change in the other. The logins are resolved through person, whose ids and names are
 * then copied into all three kinds of record.
 */
import type { Seeder } from './world.ts'

/** Projects with their members, the manager first. */
const PROJECTS = [
  ['校园早餐奶上线', ['ZHAOLEI', 'LINHUI', 'ZHANGWEI', 'WUMIN']],
  ['地铁站自动售货机', ['ZHAOLEI', 'LIMING', 'ZHOUQIANG']],
  ['冷柜投放与维护', ['LINHUI', 'ZHAOLEI', 'SUNLI', 'ZHENGHAO']],
  ['新品铺市支持', ['LIMING', 'ZHANGWEI', 'SUNLI', 'ZHOUQIANG']],
] as const

/** What is to be done in each: task, its kind, status, per cent, priority. */
const TASKS = [
  [
    ['确认各校区每日订奶数量', '现场实施', 'New', 0, '高'],
    ['订奶小程序增加请假停奶', '技术开发', 'Process', 30, '中'],
    ['食堂冷藏柜到货验收', '现场实施', 'Test', 100, '中'],
    ['给班主任做配送流程培训', '客户培训', 'Closed', 100, '低'],
    ['整理学生奶资质文件', '资料整理', 'New', 0, '中'],
    ['对接学校缴费平台', '技术开发', 'Discuss', 10, '极高'],
  ],
  [
    ['售货机温度报警接入后台', '技术开发', 'New', 0, '极高'],
    ['新街口站点位勘查', '现场实施', 'Process', 50, '高'],
    ['补货路线每周调整表', '资料整理', 'New', 0, '低'],
    ['扫码支付偶发超时', '技术开发', 'Reopen', 70, '高'],
    ['站务人员使用说明', '客户培训', 'Paused', 10, '极低'],
    ['旧机型退场清点', '现场实施', '未完成', 0, '中'],
  ],
  [
    ['江宁门店冷柜月度巡检', '现场实施', 'New', 0, '中'],
    ['冷柜资产编号补贴', '资料整理', 'Process', 70, '低'],
    ['压缩机异响集中维修', '现场实施', 'Test', 100, '高'],
    ['店主除霜操作培训', '客户培训', 'Cancelled', 0, '低'],
  ],
  [
    ['希腊酸奶首批铺货名单', '资料整理', 'Process', 50, '高'],
    ['A级网点陈列验收', '现场实施', 'New', 0, '中'],
  ],
] as const

/** Projects of several colleagues, and their tasks. */
export const projects: Seeder = ({ store, past, person }) => {
  // The index gives the project its id, its age and its row of TASKS; without such a row the loop
  // over tasks would throw.
  PROJECTS.forEach(([projName, logins], at) => {
    const members = logins.map(person)
    // The first login becomes manager and creator, so the list must not be empty. The manager gets
    // a member record like the others.
    const { id: projManagerId, name: projManager } = members[0]!
    const projId = `PJ-${at + 1}`
    // Projects start 60 to 57 days ago, well before their oldest task at 14 days.
    const created = past(60 - at, '10:00')
    store.put('serviceProject', { id: projId, projCode: projId, projName, projManager, projManagerId, createdBy: projManagerId, created })
    for (const { id: empId, name: userName } of members) {
      // The staff number is derived from the employee id: EMP-01 becomes QZ01.
      store.put('projectMember', { id: `${projId}-${empId}`, projId, empId, userName, empNo: empId.replace('EMP-', 'QZ'), createdBy: projManagerId, created })
    }
    // Tasks go round the members in order. With four members, the fifth and sixth tasks return to
    // the first two.
    TASKS[at]!.forEach(([abstracts, attr06, status, done, priorityLevel], number) => {
      const { id: attr01, name: respPerson } = members[number % members.length]!
      // The id joins both numbers without a separator, TK-23 being the third task of the second
      // project, so it is unique while both stay below ten. Each task is two days younger than the
      // one before; from index 8 on the number of days would turn negative.
      store.put('serviceReg', {
        id: `TK-${at + 1}${number + 1}`, attr10: 'serviceProject', abstracts, attr06, status, attr05: String(done), attr02: projId, projName, projManagerId,
        attr01, respPerson, attr03: projManagerId, propoundPerson: projManager, priorityLevel, severityLevel: '中', country: '中国',
        createdBy: projManagerId, created: past(14 - 2 * number, '09:20'),
      })
    })
  })
}
