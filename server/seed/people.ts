/*
 * Fills the store with the organisations, the positions and the people who can sign in. The three
 * tables hang together by ids: a position names its organisation and the position above it, and a
 * person names his positions. `PEOPLE` is exported as well, with the descriptions that are left
 * out of the stored rows.
 */
import { hashNow } from '../passwords.ts'
import type { Seeder } from './world.ts'

/**
 * The same for everybody. Only its hash goes into the employee rows.
 */
export const DEMO_PASSWORD = 'demo123'

/** The sales organisation, from the top down: id, name, type (value list `ORG_TYPE`), level, organisation above. */
const ORGS = [
  ['ORG-HQ', '青竹乳业', 'Group', 1, ''],
  ['ORG-EAST', '华东营销中心', 'Marketing Center', 2, 'ORG-HQ'],
  ['ORG-JS', '江苏大区', 'District', 3, 'ORG-EAST'],
  ['ORG-NJ', '南京区域', 'Region', 4, 'ORG-JS'],
  ['ORG-NJ-1', '南京城区组', 'Office', 5, 'ORG-NJ'],
  ['ORG-NJ-2', '南京江北组', 'Office', 5, 'ORG-NJ'],
  ['ORG-NJ-KA', '南京重点客户组', 'Office', 5, 'ORG-NJ'],
  ['ORG-SZ', '苏州区域', 'Region', 4, 'ORG-JS'],
  ['ORG-SZ-1', '苏州城区组', 'Office', 5, 'ORG-SZ'],
  ['ORG-AH', '安徽大区', 'District', 3, 'ORG-EAST'],
  ['ORG-AH-HF', '合肥区域', 'Region', 4, 'ORG-AH'],
] as const

/**
 * Level names by number, one less than the level: level 3 is `Three`. A sixth level in `ORGS`
 * would need a name here.
 */
const LEVELS = ['One', 'Two', 'Three', 'Four', 'Five']

/** Positions: id, name, type, kind, role, organisation, position above. */
const POSITIONS = [
  ['POS-HQ', '销售总经理', 'General Manager', '总经理', 'Boss', 'ORG-HQ', ''],
  ['POS-JS', '大区经理', 'Regional Manager', '大区经理', 'SalesManager', 'ORG-JS', 'POS-HQ'],
  ['POS-NJ', '南京区域主管', 'YWZG', '业务主管', 'SalesManager', 'ORG-NJ', 'POS-JS'],
  ['POS-NJ-11', '城区业务代表（鼓楼玄武）', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-NJ-1', 'POS-NJ'],
  ['POS-NJ-DG', '城区导购（玄武）', 'DGY', 'Shopping Guide', 'SalesMan', 'ORG-NJ-1', 'POS-NJ-11'],
  ['POS-NJ-12', '城区业务代表（秦淮建邺）', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-NJ-1', 'POS-NJ'],
  ['POS-NJ-21', '江北业务代表', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-NJ-2', 'POS-NJ'],
  ['POS-NJ-KA', '重点客户专员', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-NJ-KA', 'POS-NJ'],
  ['POS-KA-DG', '重点客户导购', 'DG', 'POSTN_SALESMAN', 'SalesMan', 'ORG-NJ-KA', 'POS-NJ-KA'],
  ['POS-SZ', '苏州区域主管', 'YWZG', '业务主管', 'SalesManager', 'ORG-SZ', 'POS-JS'],
  ['POS-SZ-11', '苏州业务代表', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-SZ-1', 'POS-SZ'],
  ['POS-DL-1', '经销商管理员', 'JXSGLY', '经销商管理员', 'SalesMan', 'ORG-NJ', ''],
  ['POS-CRM', '大客户经理', 'YWY', 'POSTN_SALESMAN', 'SalesMan', 'ORG-JS', 'POS-JS'],
  ['POS-VRL', '合作伙伴区域经理', 'Regional Manager', 'POSTN_SALESMAN', 'SalesMan', 'ORG-JS', 'POS-JS'],
] as const

/** A person who can sign in; `menu` names his menu. */
interface Person {
  id: string
  /**
   * Other seeders find people by it, as places.ts does, so it has to be changed in both.
   */
  login: string
  /** Initials of the name, by which it is looked up. */
  enu: string
  name: string
  /**
   * Ids from `POSITIONS`. A person can hold several, and two people can share one, as with
   * `POS-NJ-12`. The order matters: places.ts acts for the first.
   */
  postns: string[]
  /**
   * A key of `MENUS` in menus.ts; a name that is not there makes `menuOf` return an empty list.
   */
  menu: string
  phone: string
  /**
   * Shown for demo users and never stored, see the loop over `PEOPLE`.
   */
  about?: string
  /**
   * Lets a person carry further fields, which go into his row unchanged. Some are used by other
   * seeders: plans.ts finds the author of a plan by `acctId` and `marketingCenter`, so dealer
   * users need both.
   */
  [field: string]: unknown
}

/** Those with `about` are the demo users that the server prints when it starts. */
export const PEOPLE: Person[] = [
  { id: 'EMP-01', login: 'ZHANGWEI', enu: 'ZW', name: '张伟', postns: ['POS-NJ-11', 'POS-NJ-12'], menu: 'sales', phone: '13851400101', about: '业务代表（qz）' },
  { id: 'EMP-02', login: 'LIMING', enu: 'LM', name: '李明', postns: ['POS-NJ'], menu: 'supervisor', phone: '13851400102', about: '区域主管（qz），查看下属数据' },
  {
    id: 'EMP-03', login: 'WANGFANG', enu: 'WF', name: '王芳', postns: ['POS-NJ-KA'], menu: 'ka', phone: '13851400103',
    about: '重点客户专员（corvel）', appId: 'corvel', attr1: 'qingyun',
  },
  {
    id: 'EMP-04', login: 'CHENJIE', enu: 'CJ', name: '陈杰', postns: ['POS-DL-1'], menu: 'dealer', phone: '13851400104', about: '经销商用户',
    emp_type: 'OUTER_EMP', isCorvel: 'N', dmsSecurityMoudle: 'Dealer', acctId: 'DL-01', addrId: 'ADDR-DL-01', marketingCenter: 'NormalSalesCenter',
    priceListId: 'PL-PURCHASE', salePriceListId: 'PL-DL-01',
  },
  {
    id: 'EMP-05', login: 'ZHAOLEI', enu: 'ZL', name: '赵磊', postns: ['POS-VRL'], menu: 'partner', phone: '13851400105',
    about: '合作伙伴版用户（vrl），首次登录', isFirstLogin: 'Y',
  },
  { id: 'EMP-12', login: 'LINHUI', enu: 'LH', name: '林慧', postns: ['POS-CRM'], menu: 'crm', phone: '13851400112', about: '大客户经理，客户与商机' },
  { id: 'EMP-06', login: 'SUNLI', enu: 'SL', name: '孙丽', postns: ['POS-NJ-12'], menu: 'sales', phone: '13851400106' },
  { id: 'EMP-07', login: 'ZHOUQIANG', enu: 'ZQ', name: '周强', postns: ['POS-NJ-21'], menu: 'sales', phone: '13851400107' },
  { id: 'EMP-08', login: 'WUMIN', enu: 'WM', name: '吴敏', postns: ['POS-SZ'], menu: 'supervisor', phone: '13851400108' },
  { id: 'EMP-09', login: 'ZHENGHAO', enu: 'ZH', name: '郑浩', postns: ['POS-SZ-11'], menu: 'sales', phone: '13851400109' },
  {
    id: 'EMP-15', login: 'XUJING', enu: 'XJ', name: '徐静', postns: ['POS-DL-1'], menu: 'dealer', phone: '13851400115', about: '经销商用户，负责生鲜产品',
    emp_type: 'OUTER_EMP', isCorvel: 'N', dmsSecurityMoudle: 'Dealer', acctId: 'DL-01', addrId: 'ADDR-DL-01', marketingCenter: 'FreshSalesCenter',
    priceListId: 'PL-PURCHASE', salePriceListId: 'PL-DL-01',
  },
  { id: 'EMP-10', login: 'QIANJUN', enu: 'QJ', name: '钱军', postns: ['POS-JS'], menu: 'supervisor', phone: '13851400110' },
  { id: 'EMP-13', login: 'HEYAN', enu: 'HY', name: '何燕', postns: ['POS-NJ-DG'], menu: 'guide', phone: '13851400113', about: '导购员，订单先经审批' },
  {
    id: 'EMP-14', login: 'TANGJING', enu: 'TJ', name: '唐静', postns: ['POS-KA-DG'], menu: 'kaGuide', phone: '13851400114',
    about: 'KA导购员（corvel），订单由王芳审批', appId: 'corvel', attr1: 'qingyun',
  },
  { id: 'EMP-11', login: 'FENGYAN', enu: 'FY', name: '冯燕', postns: ['POS-HQ'], menu: 'supervisor', phone: '13851400111' },
]

export const people: Seeder = ({ store }) => {
  for (const [id, name, type, level, parentId] of ORGS) {
    // Longitude comes first, then latitude. The place is chosen by the beginning of the id, so
    // `ORG-SZ-1` lies where `ORG-SZ` does. All that match neither prefix, the head office
    // included, get the third point.
    const [orgLng, orgLat] = id.startsWith('ORG-SZ') ? [120.6196, 31.3173] : id.startsWith('ORG-AH') ? [117.2336, 31.8267] : [118.7790, 32.0705]
    // The name is stored twice, as `name` and `orgName`. The level is kept both as a word and as a
    // number.
    store.put('org', {
      id, name, orgName: name, type, level: LEVELS[level - 1], levelNum: level, parentId, orgLng, orgLat, orgPstAppStatus: 'Approvaled', orgAddress: '',
    })
  }
  // An empty `parentId` marks a position with nobody above it: the general manager and the
  // dealer's administrator.
  for (const [id, postnName, postnType, positionType, systemrole, orgId, parentId] of POSITIONS) {
    store.put('postn', { id, postnName, postnType, positionType, systemrole, orgId, parentId })
  }
  // One hash for all: the demo password is no secret, and each hash costs noticeable time.
  const password = hashNow(DEMO_PASSWORD)
  // Takes `about` off without touching `PEOPLE`, whose entries still need it for the list of demo
  // users.
  for (const { about: _, ...person } of PEOPLE) {
    // The order of the spread decides. Defaults come first so that a person's own fields replace
    // them: `EMP-04` becomes `OUTER_EMP` and `EMP-05` keeps `isFirstLogin` as `Y`. The hash comes
    // last, so no entry can bring a password of its own.
    store.put('emp', { isFirstLogin: 'N', appId: 'qz', emp_type: 'INNER_EMP', isCorvel: 'Y', ...person, password })
  }
}
