import { digits } from '@/app/helpers'
import { because } from '@/services/action'
import { groupRows, withoutSeries } from './groups'
import {
  begun, collector, collectTime, infoPath, INSERT, isMore, productOf, shareOfSize, sizeRow, type CollectInfo,
} from './info'
import type { ListedKind } from './kinds'

const OWN_SIZE = '长度(M)/面积(M²)'
const TOTAL_SIZE = '总长度(M)/总面积(M²)'

const takesMore = ({ pitchNum, totalPitchNum }: CollectInfo) => isMore(pitchNum, totalPitchNum)
const isLonger = ({ sizes, totalSize }: CollectInfo) => isMore(sizes, totalSize)

const figures = [
  { kind: 'text', name: 'pitchNum', label: 'Corvel节数', inputmode: 'numeric', clean: digits },
  { kind: 'text', name: 'totalPitchNum', label: '总节数', inputmode: 'numeric', clean: digits },
  sizeRow('sizes', OWN_SIZE),
  sizeRow('totalSize', TOTAL_SIZE),
  { kind: 'show', name: 'percent', label: '长度/面积占比' },
] as const

/** How much of a shelf the firm's own goods take, by category and series. */
export const shelfShare: ListedKind = {
  list: { title: 'SOS信息采集', type: 'SOS', add: '添加SOS' },

  add(place) {
    const isDealers = place === 'dealerVisit'
    return {
      title: '添加SOS',
      kind: 'SOS',
      fresh: (at) => ({
        ...begun(at, 'SOS'),
        pitchNum: '0', totalPitchNum: '0', sizes: '1.00', totalSize: '1.00', showmore: true,
        prodId: '1', brand: '', series: '', prodName: '', category: '',
        ...(!isDealers && { abbreviation: '' }),
      }),
      rows: (screen) => [
        ...groupRows(screen, isDealers, {
          list: 'sos',
          page: 'sos',
          name: 'category',
          group: { label: '类型', title: '类型' },
          series: { label: '产品系列', title: '产品系列' },
          early: '请先选择类型',
        }),
        { kind: 'pick', name: 'prodName', label: '产品名称', placeholder: '请选择', pick: () => screen.goProductList(screen.formNavigator) },
        ...figures,
      ],
      counts: ['pitchNum', 'totalPitchNum'],
      derive: shareOfSize,
      changed: { category: withoutSeries },
      take: ({ prodId, brand, prodName, abbreviation = '' }) => ({ prodId, brand, prodName, ...(!isDealers && { abbreviation }) }),
      checks: [
        { field: 'category', text: '请选择类型!' },
        { field: 'series', text: '请选择产品系列!' },
        { field: 'pitchNum', wrong: takesMore, text: 'Corvel节数不能大于总节数' },
        { field: 'sizes', wrong: isLonger, text: '长度面积不能大于总长度总面积!' },
      ],
      photos: { module: 'SOS', onlyfront: true },
      save: { path: INSERT, done: '新建成功!', refused: '新建失败:', failed: '系统错误！' },
    }
  },

  edit(place) {
    const isVisit = place === 'visit' || place === 'dealerVisit'
    return {
      title: isVisit ? 'SOS采集详情' : 'SOS详情',
      kind: 'SOS',
      rows: () => [
        productOf(place),
        { kind: 'show', name: 'category', label: '类型', lovType: 'QZ_VIS_SOS_TYPE' },
        { kind: 'show', name: 'series', label: '产品系列', lovType: 'QZ_VIS_SOS_SET' },
        ...figures,
        collector,
        collectTime,
      ],
      derive: shareOfSize,
      checks: [
        { field: 'pitchNum', wrong: takesMore, text: 'Corvel节数不能大于Corvel总节数' },
        { field: 'sizes', wrong: isLonger, text: isVisit ? '长度面积不能大于总长度总面积!' : '长度/面积不能大于总长度/总面积' },
      ],
      photos: { module: 'SOS' },
      leave: '返回',
      save: { path: `${infoPath(place)}/update`, done: '新建成功!', refused: because(''), failed: '系统错误！' },
    }
  },
}
