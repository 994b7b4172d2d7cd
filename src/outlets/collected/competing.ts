import { isEmpty } from '@/app/helpers'
import type { Row } from '@/forms/row'
import { because } from '@/services/action'
import { groupRows, withoutSeries } from './groups'
import { begun, collector, infoPath, INSERT, isMore, shareOfSize, sizeRow, type CollectInfo } from './info'
import type { ListedKind } from './kinds'

const isNew = ({ category }: CollectInfo) => category === 'NEW'
const isPromotion = ({ category }: CollectInfo) => category === 'SALES'

/** What a category begins with: the facts of the other one are none of its own. */
const BEGINNINGS: Record<string, Partial<CollectInfo>> = {
  NEW: { sizes: '1.00', totalSize: '1.00', contactName: '', deviceType: '', remark: '' },
  SALES: { sizes: '', totalSize: '', contactName: '', sequences: '', remark: '' },
}

const sizes = (own: string, total: string): Row<CollectInfo>[] => [
  { ...sizeRow('sizes', own), visible: isNew },
  { ...sizeRow('totalSize', total), visible: isNew },
]
const remark: Row<CollectInfo> = { kind: 'textarea', name: 'remark', label: '说明', rowNum: 2 }
const photos = { module: 'competingGoods' }

/** What other makers show: new products with the room that they take, and promotions. */
export const competing: ListedKind = {
  list: { title: '竞品信息采集', type: 'VIE', add: '添加竞品产品' },

  add: (place) => ({
    title: '添加竞品信息',
    kind: 'competingGoods',
    fresh: (at) => ({ ...begun(at, 'VIE'), contactName: '', prodName: '', ...(place !== 'dealerVisit' && { abbreviation: '' }) }),
    rows: (screen) => [
      ...groupRows(screen, place === 'dealerVisit', {
        list: 'cg',
        page: 'competing.goods',
        name: 'brand',
        group: { label: '品牌:', title: '品牌', placeholder: '请选择竞品品牌' },
        series: { label: '系列:', title: '系列', placeholder: '请选择系列' },
        early: '请先选择品牌',
      }),
      { kind: 'lov', name: 'category', label: '类型:', title: '类型', lovType: 'QZ_VIS_PRO_PET', placeholder: '请选择类型', required: true, pickRequired: true },
      { kind: 'text', name: 'sequences', label: '新品名称:', placeholder: '请输入', required: true, visible: isNew },
      ...sizes('长度(M)或面积(M2):', '总长度(M)或总面积(M2):'),
      { kind: 'show', name: 'percent', label: '占比:', visible: isNew },
      {
        kind: 'lov', name: 'deviceType', label: '促销形式:', title: '类型', lovType: 'QZ_VIS_SALE_TPYE',
        placeholder: '请选择', required: true, pickRequired: true, visible: isPromotion,
      },
      remark,
    ],
    derive: shareOfSize,
    changed: { brand: withoutSeries, category: (record) => Object.assign(record, BEGINNINGS[record.category!]) },
    checks: [
      { field: 'brand', text: '请选择竞品品牌!' },
      { field: 'category', text: '请选择竞品类型!' },
      { field: 'series', text: '请选择竞品系列!' },
      { field: 'sequences', wrong: (record) => isNew(record) && isEmpty(record.sequences), text: '请输入新品名称!' },
      { field: 'sizes', wrong: (record) => isNew(record) && isMore(record.sizes, record.totalSize), text: '长度面积不能大于总长度总面积!' },
      { field: 'deviceType', wrong: (record) => isPromotion(record) && isEmpty(record.deviceType), text: '请输入促销形式!' },
    ],
    photos,
    leave: '取消',
    save: { path: INSERT, done: '新建成功!', refused: () => '新建失败!', failed: '新建异常!' },
  }),

  edit(place) {
    const isVisit = place === 'visit' || place === 'dealerVisit'
    return {
      title: isVisit ? '竞品采集详情' : '竞品信息详情',
      kind: 'competingGoods',
      rows: () => [
        { kind: 'show', name: 'brand', label: '品牌', lovType: 'QZ_VIS_PET' },
        { kind: 'show', name: 'series', label: '系列', lovType: 'QZ_VIS_PET_SET' },
        { kind: 'show', name: 'category', label: '类型', lovType: 'QZ_VIS_PRO_PET' },
        collector,
        { kind: 'show', name: 'sequences', label: '新品名称', visible: isNew },
        ...sizes('长度(m)/面积(m²)', '总长度(m)/总面积(m²)'),
        { kind: 'show', name: 'percent', label: '占比', visible: isNew },
        { kind: 'show', name: 'deviceType', label: '促销形式：', lovType: 'QZ_VIS_SALE_TPYE', visible: isPromotion },
        remark,
      ],
      derive: shareOfSize,
      checks: [
        {
          field: 'sizes',
          wrong: (record) => isNew(record) && isMore(record.sizes, record.totalSize),
          text: isVisit ? '长度/总面不能大于总长度/总面积' : '长度/面积不能大于总长度/总面积',
        },
      ],
      photos,
      leave: '返回',
      save: { path: `${infoPath(place)}/update`, done: '修改成功!', refused: because('修改失败'), failed: '修改失败' },
      remove: { path: `${infoPath(place)}/deleteById`, done: '删除成功!', refused: because('删除失败'), failed: '删除失败' },
    }
  },
}
