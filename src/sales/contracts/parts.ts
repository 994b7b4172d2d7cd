import { readNumber } from '@/app/helpers'
import { cny } from '@/filters'
import type { Row } from '@/forms/row'
import { pick } from '@/pickers/protocol'
import { grouped, isInternational, textsOf, type Contract } from '@/records/contract'
import { REMOVE, SAVE, type ModuleForm, type ModuleRecord, type RecordModule } from '@/records/module'

/** What a contract is about, and what it asks for: how it is paid, or what is needed abroad. */
export interface ContractPart extends ModuleRecord {
  agrId?: string
  prodId?: string
  prodName?: string
  spec?: string
  buildNum?: string
  area?: string
  price?: string
  totalPrice?: string
  estiMcost?: string
  estiLcost?: string
  estiMprofit?: string
  comments?: string
  prodDesc?: string
  paymentType?: string
  paymentInstr?: string
  demandItem?: string
  demandDesc?: string
}
type Part = RecordModule<ContractPart>

const amount = ({ buildNum, area, price }: ContractPart) => readNumber(buildNum) * readNumber(area) * readNumber(price)

/** A list over a contract, of the records below `path`. */
const partOf = ({ id: agrId }: Contract, security: string, path: string, title: string) => ({
  menu: 'agreement',
  list: { path: `${path}/queryByExamplePage`, params: { agrId }, searchModel: '', views: [{ value: title, security, orderNum: 1 }] },
  fresh: () => ({ agrId, dataOperationType: 'new' }),
  save: { ...SAVE, path: `${path}/upsert` },
  remove: { ...REMOVE, path: `${path}/deleteById`, failed: '系统错误！' },
})

const product = { name: 'prodName', required: true, placeholder: '请选择产品' } as const

async function chooseProduct({ record: part, recordNavigator }: ModuleForm<ContractPart>): Promise<void> {
  const chosen = await pick('product.pick', recordNavigator, { currentSelectProd: part.prodId })
  if (chosen !== undefined) Object.assign(part, { prodId: chosen?.id ?? '', prodName: chosen?.prodName ?? '' })
}

const DOMESTIC: Row<ContractPart>[] = [
  { kind: 'text', name: 'spec', label: '规格' },
  { kind: 'number', name: 'buildNum', label: '栋数个数' },
  { kind: 'number', name: 'area', label: '面积' },
  { kind: 'number', name: 'price', label: '单价' },
  { kind: 'show', label: '金额', as: (part) => grouped(amount(part)) },
]
const INTERNATIONAL: Row<ContractPart>[] = [
  { kind: 'number', name: 'totalPrice', label: '总售价' },
  { kind: 'number', name: 'estiMcost', label: '预估材料成本' },
  { kind: 'number', name: 'estiLcost', label: '预估人工成本' },
  { kind: 'number', name: 'estiMprofit', label: '预估边际利润' },
  { kind: 'textarea', name: 'comments', label: '备注', rowNum: 3 },
]

export function products(contract: Contract, security: string): Part {
  const isAbroad = isInternational(contract)
  const title = textsOf(contract).products
  const common = partOf(contract, security, '/mobile/agrDetail', title)
  return {
    ...common,
    record: 'prodItem',
    page: 'html/agreement/prod.item',
    title,
    list: {
      ...common.list,
      lines: (row) => [
        { text: row.prodName, end: [(isAbroad ? row.comments : row.buildNum) ?? ''] },
        { text: cny(isAbroad ? row.totalPrice : amount(row)), tone: 'bad' },
      ],
    },
    rows: (form) => [
      isAbroad
        ? { ...product, kind: 'text', label: '产品名称或分类', choose: () => chooseProduct(form) }
        : { ...product, kind: 'pick', label: '产品名称/型号', pick: () => chooseProduct(form) },
      ...(isAbroad ? INTERNATIONAL : DOMESTIC),
      { kind: 'textarea', name: 'prodDesc', label: '产品详细说明', rowNum: 3 },
    ],
    checks: [{ field: 'prodName', text: '请选择产品名称!' }],
  }
}

export function demands(contract: Contract, security: string): Part {
  const isAbroad = isInternational(contract)
  const { demands, demand } = textsOf(contract)
  const common = partOf(contract, security, '/mobile/agrDemand', demands)
  return {
    ...common,
    record: 'demandItem',
    page: 'html/agreement/demand.item',
    title: demand,
    list: { ...common.list, lines: (row) => [(isAbroad ? row.demandItem : row.paymentType) ?? ''] },
    rows: () =>
      isAbroad
        ? [
            { kind: 'lov', name: 'demandItem', label: '需求项目', lovType: 'AGR_DEMAND_ITEM', pickRequired: true },
            { kind: 'textarea', name: 'demandDesc', label: '需求描述', rowNum: 3 },
          ]
        : [
            { kind: 'lov', name: 'paymentType', label: '付款类型', lovType: 'AGR_PAYTYPE', pickRequired: true },
            { kind: 'textarea', name: 'paymentInstr', label: '付款说明', rowNum: 3 },
          ],
    checks: [],
  }
}
