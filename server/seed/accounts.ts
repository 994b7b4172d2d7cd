/*
 * Fills the store with customer accounts: dealers, chains, ordinary outlets and the chains' own
 * stores. Each loop spreads the same ownership fields from one helper and then adds its own, so
 * what is written later in the object wins. Employees and organisations have to be stored
 * beforehand, because their names are copied into the accounts. Dealers go in before outlets,
 * which read the dealer's name back from the store. One entry of the area table gives an outlet
 * its place, position, organisation and dealer together.
 */
import type { Seeder } from './world.ts'

/** Districts of the story with their centre (BD-09) and the position that looks after them. */
const AREAS = [
  ['南京市', '鼓楼区', 118.7764, 32.0723, 'POS-NJ-11', 'ORG-NJ-1', 'DL-01', ['中山北路', '湖南路', '草场门大街', '广州路']],
  ['南京市', '玄武区', 118.8043, 32.0546, 'POS-NJ-11', 'ORG-NJ-1', 'DL-01', ['珠江路', '丹凤街', '龙蟠路', '成贤街']],
  ['南京市', '秦淮区', 118.8010, 32.0250, 'POS-NJ-12', 'ORG-NJ-1', 'DL-01', ['太平南路', '瑞金路', '长乐路', '升州路']],
  ['南京市', '建邺区', 118.7380, 32.0090, 'POS-NJ-12', 'ORG-NJ-1', 'DL-01', ['江东中路', '庐山路', '梦都大街']],
  ['南京市', '浦口区', 118.6350, 32.0640, 'POS-NJ-21', 'ORG-NJ-2', 'DL-02', ['浦珠北路', '文德路', '象山路']],
  ['苏州市', '姑苏区', 120.6230, 31.3420, 'POS-SZ-11', 'ORG-SZ-1', 'DL-03', ['人民路', '干将西路', '观前街']],
] as const

/**
 * The last entry is spread into the account, so an empty object leaves a dealer without credit
 * fields, not with zeros.
 */
const DEALERS = [
  [
    'DL-01', '南京金穗食品贸易有限公司', '南京市', '鼓楼区', '建宁路58号', 118.7602, 32.0958, 'POS-NJ-11', 'ORG-NJ', '马建国',
    { creditLimit: 200_000, creditUsed: 56_320.5 },
  ],
  ['DL-02', '南京江北惠民商贸有限公司', '南京市', '浦口区', '浦珠北路112号', 118.6322, 32.0695, 'POS-NJ-21', 'ORG-NJ', '何秀英', {}],
  [
    'DL-03', '苏州水乡副食品有限公司', '苏州市', '姑苏区', '广济路76号', 120.6105, 31.3267, 'POS-SZ-11', 'ORG-SZ', '沈国平',
    { creditLimit: 150_000, creditUsed: 148_900 },
  ],
] as const

const CHAINS = [
  ['KA-01', '家和超市'],
  ['KA-02', '万客来大卖场'],
] as const

const BRANDS = ['福满', '家乐', '百汇', '好邻居', '阳光', '鑫源', '惠民', '康宁', '万佳', '同乐', '金桥', '顺发', '永兴', '佳美', '四季', '新民']
const SHOPS = [
  ['便利店', 'BLD'], ['超市', 'CS'], ['生活超市', 'CS'], ['烟酒店', 'YJD'], ['奶站', 'NZ'], ['食品店', 'SPD'],
] as const
/**
 * Spreading a string gives one entry per character, so a surname of two characters would be split
 * here.
 */
const SURNAMES = [...'王李张刘陈杨黄赵吴周徐孙马朱胡郭何高林罗']
const GIVEN = ['秀兰', '建国', '桂英', '志强', '玉梅', '海燕', '国华', '红霞', '文军', '小燕', '德明', '丽华', '春生', '晓东']

export const accounts: Seeder = ({ store, random, between, pick, past, bulk }) => {
  const person = () => pick(SURNAMES) + pick(GIVEN)
  // Eight digits after 138 make the eleven of a mobile number; the lower bound keeps the first of
  // them from being zero.
  const phone = () => `138${between(10_000_000, 99_999_999)}`
  const common = (postnId: string, orgId: string) => {
    // Only the first position of an employee counts. If nobody has this one first, emp is
    // undefined and the account silently gets no employee name, id or creator.
    const emp = store.find('emp', (row) => Array.isArray(row.postns) && row.postns[0] === postnId)
    const orgName = store.get('org', orgId)?.name
    return {
      postnId, orgId, orgName, primaryPostnId: postnId, primaryOrgId: orgId, primaryOrgName: orgName, primaryPostnEmpName: emp?.name, empId: emp?.id,
      createdBy: emp?.id, country: '中国', province: '江苏省', acctStatus: 'Y', auditFlag: 'Y', tempLng: '', tempLat: '',
    }
  }

  for (const [id, acctName, city, district, address, lng, lat, postnId, orgId, fstContactName, credit] of DEALERS) {
    // The code of DL-01 becomes D1001; outlets build acctParentCode by the same replacement, so
    // the two must change together. DL-01 has four areas, so its teamPostnIds names two positions
    // twice each, which makes no difference to a membership test.
    store.put('account', {
      ...common(postnId, orgId), id, acctCode: id.replace('DL-', 'D10'), acctName, acctType: 'Dealer', city, district, address,
      lng, lat, mainAddrId: `ADDR-${id}`, fstContactName, fstContactPhone: phone(), created: past(900, '10:00'),
      ...credit,
      teamPostnIds: AREAS.filter((area) => area[6] === id).map((area) => area[4]),
    })
  }
  for (const [id, acctName] of CHAINS) {
    store.put('account', {
      ...common('POS-NJ-KA', 'ORG-NJ-KA'), id, acctCode: id.replace('KA-', 'K20'), acctName, acctType: 'KA', city: '南京市', district: '玄武区',
      address: '龙蟠中路168号', mainAddrId: `ADDR-${id}`, fstContactName: person(), fstContactPhone: phone(), created: past(700, '10:00'),
    })
  }

  /** A shop somewhere in an area, a kilometre or two around its centre; KA stores lie closer to it, so that a demo phone is near some. */
  const place = (area: (typeof AREAS)[number], spread = 1) => ({
    city: area[0], district: area[1], address: `${pick(area[7])}${between(1, 320)}号`,
    lng: Number((area[2] + (random() - 0.5) * 0.03 * spread).toFixed(6)), lat: Number((area[3] + (random() - 0.5) * 0.024 * spread).toFixed(6)),
  })

  const outlets = bulk ? 20_000 : 186
  for (let number = 1; number <= outlets; number++) {
    // The remainder deals the outlets out in turn: number 1 goes to index 1, 玄武区, and number 6 to
    // index 0, 鼓楼区. Of 186 outlets each area gets 31.
    const area = AREAS[number % AREAS.length]!
    const [shop, terminalType] = pick(SHOPS)
    const spot = place(area)
    const id = `ST-${String(number).padStart(5, '0')}`
    // A few outlets have not been located yet.
    const located = number % 11 ? {} : { lng: '', lat: '' }
    // The blanks of located must come after spot to replace its coordinates; that happens to
    // numbers 11, 22 and so on. Through acctParentId a dealer-side user sees the outlet as his
    // own. The shopping guide's position goes to numbers 1, 7, 13 up to 49, nine in all.
    store.put('account', {
      ...common(area[4], area[5]), ...spot, ...located, id, acctCode: `W${100_000 + number}`, acctType: 'Store',
      acctName: `${pick(BRANDS)}${shop}（${spot.address.replace(/\d+号$/, '')}店）`, terminalType, accessType: 'Dealstone',
      dotGrade: pick(['A', 'B', 'B', 'C', 'C', 'C']), asnesFlag: number % 9 ? 'N' : 'Y', visitedCount: between(0, 40),
      acctParentId: area[6], acctParentCode: area[6].replace('DL-', 'D10'), acctParentName: store.get('account', area[6])?.acctName,
      priceListId: `PL-${area[6]}`, priceListName: '流通渠道价目表', mainAddrId: `ADDR-${id}`,
      fstContactName: person(), fstContactPhone: phone(), created: past(between(1, 600), '10:00'),
      // A shopping guide works in the first ones of her area.
      ...(area[1] === '玄武区' && number < 50 && { teamPostnIds: ['POS-NJ-DG'] }),
    })
  }

  for (let number = 1; number <= 36; number++) {
    const [kaId, kaName] = CHAINS[number % CHAINS.length]!
    // The remainder by 5 never reaches the sixth area, so these stores stand in Nanjing only. Half
    // the spread keeps them within 0.0075 degrees of longitude and 0.006 of latitude from the
    // centre.
    const spot = place(AREAS[number % 5]!, 0.5)
    const id = `KS-${String(number).padStart(3, '0')}`
    store.put('account', {
      ...common('POS-NJ-KA', 'ORG-NJ-KA'), ...spot, id, acctCode: `KW${3000 + number}`, acctType: 'KAStore',
      acctName: `${kaName}${spot.address.replace(/\d+号$/, '')}店`, terminalType: 'KA', accessType: 'directly',
      dotGrade: pick(['A', 'A', 'B']), visitedCount: between(5, 60), xattr7: kaName,
      acctParentId: kaId, acctParentCode: kaId.replace('KA-', 'K20'), acctParentName: kaName, priceListId: `PL-${kaId}`, priceListName: '重点客户价目表',
      distributorErpAddrId: `ERP-S${3000 + number}`, distributorErpCode: kaId.replace('KA-', 'ERP-C'), mainAddrId: `ADDR-${id}`,
      fstContactName: person(), fstContactPhone: phone(), created: past(between(30, 700), '10:00'),
    })
  }
}
