/*
 * Gives each of two employees a full set of leads, one for each company, and thirty activities
 * with their existing customers. Leads that are no longer new also get a follow-up record.
 * Statuses of leads are drawn by chance, while those of activities follow from their day.
 */
import type { Seeder } from './world.ts'

const COMPANIES = [
  '江宁实验小学', '南京国际青年会议中心', '仙林大学城食堂', '紫东创业园', '鼓楼妇幼保健院', '玄武湖畔酒店', '河西金融城物业', '栖霞区养老中心',
  '南京南站便利连锁', '雨花软件谷餐厅',
  '浦口高新区幼儿园', '六合中医院', '秦淮河游船公司', '新街口写字楼联盟', '江心洲民宿集群', '麒麟科创园', '南京体育学院', '溧水工业园食堂',
  '高淳老街茶社', '燕子矶社区服务中心', '汤山温泉酒店', '百家湖商业广场',
]
const WANTS = ['早餐奶采购', '员工福利奶', '会议用奶', '自动售货机进场', '酸奶专柜']
/**
 * Repeated entries weight the draw: new and in progress have two chances in six each, converted
 * and closed one each.
 */
const STATUSES = ['新建', '新建', '跟进中', '跟进中', '已转化', '已关闭']
const SOURCES = ['VISIT', 'EXHIBITION', 'ONLINE', 'REFERRAL', 'CHANNEL']
const DISTRICTS = ['江宁区', '玄武区', '鼓楼区', '栖霞区', '建邺区']
const TASKS = [
  ['Call', '电话确认本周送货数量'], ['Visit', '上门拜访采购负责人，带新品样品'], ['Meeting', '参加食堂供应商季度会议'], ['Tasting', '安排低温酸奶品鉴'],
  ['Call', '跟进合同盖章进度'], ['Other', '整理陈列照片发给客户'],
] as const
const TIMES = ['09:00', '10:30', '14:00', '16:00']

/** Leads and activities of those who win customers. */
export const leads: Seeder = ({ store, between, pick, day, past, person }) => {
  for (const login of ['LINHUI', 'ZHAOLEI']) {
    const { id: createdBy, name: postnUserName, postns: [postnId] } = person(login)
    const { orgId } = store.get('postn', postnId)!
    const owner = { postnId, orgId, createdBy }
    COMPANIES.forEach((companyName, number) => {
      const id = `CL-${createdBy}-${String(number + 1).padStart(2, '0')}`
      // The first of the 22 companies came in 22 days ago, the last yesterday.
      const created = past(COMPANIES.length - number, '11:20')
      const followStatus = pick(STATUSES)
      store.put('clue', {
        id, code: id, ...owner, postnUserName, name: `${companyName}${pick(WANTS)}`, companyName, followStatus, source: pick(SOURCES),
        contactName: `${pick([...'王李张刘陈杨'])}${pick(['主任', '经理', '老师'])}`, mobilePhone: `138${between(10_000_000, 99_999_999)}`, sex: pick(['Male', 'Female']),
        country: '中国', province: '江苏省', city: '南京市', district: pick(DISTRICTS), address: `${pick(['文化路', '建设路', '学府路'])}${between(1, 300)}号`, created,
      })
      // A new lead has not been contacted yet, so it ends here without a follow-up.
      if (followStatus === '新建') return
      store.put('flowUp', {
        id: `FU-${id}`, type: 'clue', clueId: id, description: '电话联系过，对方希望先看样品和报价', dt: created.slice(0, 16), isWarm: 'N', ...owner, created,
      })
    })

    const customers = store.list('account').filter((row) => row.acctType === '普通客户' && row.postnId === postnId)
    for (let number = 0; number < 30; number++) {
      // Customers are taken in turn and come round again when there are fewer than thirty. Each
      // employee needs at least one, as an empty list would fail here.
      const { id: accntId, acctName: accntName, fstContactName } = customers[number % customers.length]!
      const [type, description] = TASKS[number % TASKS.length]!
      // Two activities a day, from 8 days ago to 6 days ahead: numbers 16 and 17 give 8 - 8 = 0,
      // today.
      const ahead = Math.floor(number / 2) - 8
      const planStartDt = `${day(ahead)} ${TIMES[number % TIMES.length]}`
      // Only the day counts, not the hour, so both of today's activities are in progress.
      const status = ahead > 0 ? '未开始' : ahead === 0 ? '进行中' : '已完成'
      // Only finished activities have an actual start, equal to the planned one. All were created
      // 12 days ago, before the earliest planned day.
      store.put('activity', {
        id: `AC-${createdBy}-${String(number + 1).padStart(2, '0')}`, ...owner, empId: createdBy, type, description,
        important: pick(['高', '中', '中', '低']), status, planStartDt,
        ...(status === '已完成' && { actlStartDt: planStartDt }), accntId, accntName, contactId: `CT-${accntId}`, contactsName: fstContactName,
        created: past(12, '09:10'),
      })
    }
  }
}
