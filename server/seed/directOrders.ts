import { cents, directTotal, inUnits } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder, World } from './world.ts'

/** Further KA stores: name, chain, district, street, place (BD-09), who works there, who looks after it, price list of its own. */
const STORES: [id: string, name: string, chain: string, place: string, street: string, lng: number, lat: number, postn: string, primary: string, list?: string][] = [
  ['KS-101', '家和超市湖南路店', 'KA-01', '鼓楼区', '湖南路88号', 118.7781, 32.0741, 'POS-NJ-11', 'POS-NJ-11'],
  ['KS-102', '家和超市珠江路店', 'KA-01', '玄武区', '珠江路210号', 118.8052, 32.0561, 'POS-NJ-11', 'POS-NJ-11'],
  ['KS-103', '万客来大卖场中山北路店', 'KA-02', '鼓楼区', '中山北路120号', 118.7702, 32.0772, 'POS-NJ-11', 'POS-NJ-11'],
  ['KS-104', '家和超市新街口旗舰店', 'KA-01', '玄武区', '中山东路18号', 118.7921, 32.0484, 'POS-NJ-KA', 'POS-NJ-KA', '旗舰店价目表'],
  ['KS-105', '万客来大卖场龙蟠路店', 'KA-02', '玄武区', '龙蟠路155号', 118.8069, 32.0832, 'POS-KA-DG', 'POS-NJ-KA'],
  ['KS-106', '家和超市丹凤街店', 'KA-01', '玄武区', '丹凤街39号', 118.7934, 32.0612, 'POS-KA-DG', 'POS-NJ-KA'],
]

/** Orders that are under way: number, store, status, how many days ago and when, remark. */
const ORDERS: [number: number, acctId: string, status: string, ago: number, time: string, comments: string][] = [
  [41, 'KS-105', 'Approve', 0, '08:20', '周末促销，请早上送到'],
  [42, 'KS-106', 'Approve', 0, '09:20', ''],
  [43, 'KS-101', 'New', 0, '08:45', ''],
  [44, 'KS-102', 'Submitted', 1, '15:10', '走侧门卸货'],
]

const SERIES = ['牧歌', '晨露', '云朵', '麦田', '溪谷', '星野', '山泉', '禾苗', '暖阳', '初雪']
const TASTES = ['原味', '草莓', '黄桃', '蓝莓', '芒果', '红枣', '核桃', '燕麦', '香草', '咖啡']
/** Packs: text, the product whose class and units they have, price of a piece. */
const PACKS: [text: string, model: string, price: number][] = [
  ['纯奶200ml', '纯牛奶250', 2.3], ['纯奶250ml', '纯牛奶250', 2.8], ['纯奶1L', '纯牛奶1L', 9.2], ['鲜奶450ml', '鲜牛奶450', 8.4], ['鲜奶950ml', '鲜牛奶950', 14.6],
  ['酸奶100g', '原味酸奶', 2.9], ['酸奶150g', '黄桃果粒酸奶', 5.1], ['酸奶200g', '零蔗糖酸奶', 6.2], ['乳饮100ml', '乳酸菌饮品', 1.9], ['乳饮250ml', '核桃乳', 2.6],
]

/** Goods packed for one chain alone: they stand on its price lists and nowhere else. */
function listOwnGoods({ store, day }: World, priceListId: string, count: number): void {
  const models = new Map(store.list('product').map((row) => [row.abbreviation, row]))
  const all = SERIES.length * TASTES.length * PACKS.length
  for (let at = 0; at < count; at++) {
    const number = Math.floor((at * all) / count)
    const [pack, model, price] = PACKS[number % 10]!
    const abbreviation = `${SERIES[Math.floor(number / 100)]}${TASTES[Math.floor(number / 10) % 10]}${pack}`
    const { unitList, minUnit, logisBill, typeBill, descLogisBill, descTypeBill } = models.get(model)!
    const prodCode = `${priceListId.slice(-2)}${6000 + number}`
    const prodId = `${priceListId}-${prodCode}`
    store.put('priceItem', {
      id: prodId, priceListId, prodId, prodCode, prodName: `青竹${abbreviation}`, abbreviation, unitList, minUnit, price,
      logisBill, typeBill, descLogisBill, descTypeBill, startDate: day(-300), endDate: '', lastUpdated: `${day(-30)} 09:00:00`,
    })
  }
}

/** KA stores for everybody who orders directly, one of them with a thousand goods, and some orders. */
export const directOrders: Seeder = (world) => {
  const { store, day, past, between, bulk } = world
  // A benchmark's lists are long already.
  if (!bulk) for (const chain of ['PL-KA-01', 'PL-KA-02']) listOwnGoods(world, chain, 16)

  for (const [id, acctName, acctParentId, district, address, lng, lat, postnId, primaryPostnId, ownList] of STORES) {
    const chain = store.get('account', acctParentId)!
    const person = (postn: string) => store.find('emp', ({ postns }) => postns[0] === postn)!
    const priceListId = ownList ? `PL-${id}` : `PL-${acctParentId}`
    const { orgId } = store.get('postn', postnId)!
    if (ownList) {
      store.put('priceList', { ...store.get('priceList', `PL-${acctParentId}`)!, id: priceListId, priceListId, priceListName: ownList, accntId: id })
      listOwnGoods(world, priceListId, 1000)
    }
    store.put('account', {
      ...chain, id, acctCode: id.replace('KS-', 'KW4'), acctType: 'KAStore', acctName, district, address, lng, lat, terminalType: 'KA', accessType: 'directly',
      mainAddrId: `ADDR-${id}`, dotGrade: 'A', visitedCount: 0, acctParentId, acctParentCode: chain.acctCode, acctParentName: chain.acctName,
      postnId, orgId, orgName: store.get('org', orgId)!.name, createdBy: person(postnId).id, empId: person(postnId).id,
      primaryPostnId, primaryPostnEmpName: person(primaryPostnId).name, xattr7: chain.acctName, xattr15: 'Y',
      priceListId, priceListName: ownList ?? '重点客户价目表', distributorErpAddrId: `ERP-${id}`, distributorErpCode: acctParentId.replace('KA-', 'ERP-C'),
    })
    store.put('acctAddress', {
      ...store.get('acctAddress', chain.mainAddrId)!, id: `ADDR-${id}`, acctId: id, acctName, postnId, orgId, createdBy: person(postnId).id,
      detailAddress: `${String(chain.province)}${String(chain.city)}${district}${address}`,
    })
    store.put('contact', {
      id: `CT-${id}`, acctId: id, acctName, postnId, orgId, createdBy: person(postnId).id, created: past(60, '09:30'),
      contactsName: chain.fstContactName, mobilePhone: chain.fstContactPhone, position: '店长', isEffective: 'Y',
    })
    store.put('logisticsLine', { id: `LL-${id}`, distributorErpAddrId: `ERP-${id}`, lineName: `${district}配送线` })
  }

  for (const [at, [number, acctId, status, ago, time, comments]] of ORDERS.entries()) {
    const account = store.get('account', acctId)!
    const created = past(ago, time)
    const id = `DO-${number}`
    const owner = { acctId, acctType: 'KAStore', orgId: account.orgId, createdBy: account.createdBy, created, lastUpdated: created }
    const goods = store.list('priceItem').filter(({ priceListId }) => priceListId === account.priceListId).slice(at * 3, at * 3 + 3)
    const lines = goods.map((item): Row => {
      const { prodId, prodCode, prodName, abbreviation, minUnit, price, logisBill, typeBill, descLogisBill, descTypeBill } = item
      const [big, small] = item.unitList as { unitName: string; transferCount: number }[]
      const prodNum = between(1, 4)
      const orderQty = prodNum * big!.transferCount
      const afterAmount = cents(Number(price) * orderQty)
      const counted = { prodUnit: big!.unitName, prodNum, transfer: big!.transferCount, prodSubUnit: small!.unitName, prodSubNum: 0, subTransfer: 1, orderQty }
      return store.put('directOrderItem', {
        id: `${id}-${String(prodCode)}`, headId: id, ...owner, orderStatus: status, prodId, prodCode, prodName, abbreviation, minUnit, price, basePrice: price,
        logisBill, typeBill, descLogisBill, descTypeBill, ...counted, shipQty: orderQty, prodTotalAmount: afterAmount.toFixed(2), afterAmount,
        ...inUnits({ id, ...counted }),
      })
    })
    store.put('directOrder', {
      id, ...owner, postnId: account.postnId, orderNo: `ZY${created.slice(0, 10).replaceAll('-', '')}${String(number).padStart(4, '0')}`, orderNum: '01', status,
      orderType: 'Ordinary Order', orderTypeVal: '普通订单', orderMainType: 'Ordinary Order', submitter: store.get('emp', account.createdBy)!.name,
      submitTime: status === 'New' ? '' : created, confirmTime: '', pushTime: '',
      parentAcctId: account.acctParentId, acctNo: account.acctCode, acctName: account.acctName, address: account.address,
      primaryPostnId: account.primaryPostnId, principalId: account.primaryPostnId, marketingCenterType: 'NormalSalesCenter',
      shipDate: day(1 - ago), comments, distributorErpAddrId: account.distributorErpAddrId, ...directTotal(lines),
    })
  }
}
