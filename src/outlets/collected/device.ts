import type { Row } from '@/forms/row'
import { amount, isWhole } from '@/goods/counts'
import { lovPick } from '@/pickers/lovPick'
import type { RecordScreen } from '@/records/editor'
import { because } from '@/services/action'
import { begun, collector, collectTime, infoPath, INSERT, isNumeric, type CollectInfo } from './info'
import type { Kind } from './kinds'

const STATUS = [
  { type: '', val: 'Y', name: '有效' },
  { type: '', val: 'N', name: '无效' },
]

const status = (screen: RecordScreen<CollectInfo>): Row<CollectInfo> => ({
  kind: 'pick', name: 'existsName', label: '设备状态:', required: true, always: true,
  pick: (record) => lovPick('lov', screen.formNavigator, () => STATUS, '设备状态', record, 'existsFlag', undefined, true),
})
// Typed freely: 1.5 devices are refused, not taken for 15.
const count: Row<CollectInfo> = { kind: 'text', name: 'counts', label: '数量', inputmode: 'decimal' }
const length = { kind: 'text', name: 'length', label: '长度(m)', inputmode: 'decimal' } as const

const derive = ({ existsFlag }: CollectInfo) => ({ existsName: existsFlag === 'Y' ? '有效' : '无效' })

const isUncounted = (record: CollectInfo) => !isWhole(record.counts)
const isUnmeasured = (record: CollectInfo) => !isNumeric(record.length)

/** Freezers, racks and the like. */
export const device: Kind = {
  add: () => ({
    title: '添加设备',
    kind: 'device',
    fresh: (at) => ({
      ...begun(at, 'DEVICCE', 'recordName'),
      acctName: at.acctName, remark: '', deviceType: '', existsFlag: 'Y', counts: '0', length: '0', showmore: true,
    }),
    rows: (screen) => [
      { kind: 'lov', name: 'deviceType', label: '设备类别', lovType: 'QZ_DEVICE_TYPE', placeholder: '请选择', required: true, pickRequired: true },
      status(screen),
      count,
      { ...length, clean: amount },
      { kind: 'textarea', name: 'remark', label: '说明', rowNum: 2 },
    ],
    derive,
    checks: [
      { field: 'deviceType', text: '请选择设备类别!' },
      { field: 'existsFlag', text: '请选择设备状态!' },
      { field: 'counts', wrong: isUncounted, text: '数量输入错误!' },
      { field: 'length', wrong: isUnmeasured, text: '长度输入错误!' },
    ],
    photos: { module: 'devicePhotos' },
    save: { path: INSERT, done: '新建成功!', refused: '新建失败:', failed: '系统错误！' },
  }),

  edit: (place) => ({
    title: '设备详情',
    kind: 'device',
    rows: (screen) => [
      { kind: 'show', name: 'deviceType', label: '设备类别', lovType: 'QZ_DEVICE_TYPE' },
      status(screen),
      count,
      length,
      collector,
      collectTime,
    ],
    derive,
    checks: [
      { field: 'existsFlag', text: '请选择产品状态' },
      { field: 'counts', wrong: isUncounted, text: '数量输入错误' },
      { field: 'length', wrong: isUnmeasured, text: '长度输入错误' },
    ],
    photos: { module: 'devicePhotos' },
    leave: '返回',
    save: { path: `${infoPath(place)}/update`, done: '修改成功!', refused: because('修改失败:'), failed: '系统错误！' },
    remove: { path: `${infoPath(place)}/deleteById`, done: '删除成功!', refused: because('删除失败'), failed: '删除失败' },
  }),
}
