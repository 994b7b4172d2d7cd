// 冰柜巡检: a module that the app has no screens for. The menu item opens `html/ext/ext.list`, its code
// names these two descriptions. They use whatever a description can say; a new module takes what it needs.

type Item = Record<string, string | number>

/** The list: where its rows come from, and what a row shows. */
export const list: Item[] = [
  {
    type: 'templateUrl',
    name: '/template/freezer.html',
    // A field of the row, or an expression where it needs one.
    replace1: 'acctName',
    replace2: 'checkDate',
    replace3: "getlov(item.deviceType, 'QZ_DEVICE_TYPE')",
    replace4: 'code',
    replace5: "item.result | lov:'QZ_FREEZER_RESULT'",
    replace6: 'temperature',
  },
  { type: 'pageInfo', url: '/qz/freezerCheck/queryByExamplePage' },
  { type: 'button', name: 'search' },
  { type: 'button', name: 'add' },
  { type: 'newItemDefault', name: 'result', default: 'Normal' },
  { type: 'newItemDefault', name: 'deviceType', default: 'Freezer' },
  { type: 'newItemDefault', name: 'powered', default: '通电' },
]

/** The form, from above. A condition or a tap sees the record as `extItem`. */
export const form: Item[] = [
  { type: 'title', displayName: '网点 <small>{{ extItem.acctId }}</small>' },
  { type: 'text', name: 'acctName', displayName: '网点名称', required: 'Y', placeholder: '请选择网点', click: 'pickAccount(extItem.acctId)' },
  { type: 'text', name: 'acctParentName', displayName: '供货客户', click: 'pickParentAccount(extItem.acctParentId, extItem.acctId)' },
  { type: 'text', name: 'contactName', displayName: '联系人', click: 'pickContact(extItem.acctId, extItem.contactId)' },
  { type: 'text', name: 'mobilePhone', displayName: '联系电话', readOnly: 'extItem.contactId' },
  { type: 'text', name: 'parContactName', displayName: '备用联系人', click: 'pickParentContact()' },
  { type: 'address', name: 'province', displayName: '所在地区' },

  { type: 'title', displayName: '冰柜' },
  { type: 'text', name: 'code', displayName: '冰柜编号', required: 'Y', readOnly: "extItem.dataOperationType != 'new'" },
  { type: 'lov', name: 'deviceType', displayName: '设备类型', lovType: 'QZ_DEVICE_TYPE', required: 'Y' },
  { type: 'toggle', name: 'powered', displayName: '通电情况', trueValue: '通电', falseValue: '断电', disabled: "extItem.result == 'Stopped'" },
  {
    type: 'number', name: 'temperature', displayName: '柜内温度', required: 'Y', placeholder: '摄氏度',
    blur: "extItem.result = extItem.temperature > 8 ? 'Repair' : 'Normal'",
  },
  { type: 'lov', name: 'result', displayName: '巡检结果', lovType: 'QZ_FREEZER_RESULT' },
  { type: 'text', name: 'prodName', displayName: '主陈列品', click: 'pickProduct()' },

  { type: 'title', displayName: '巡检' },
  { type: 'date', name: 'checkDate', displayName: '巡检日期', required: 'Y', placeholder: '请选择日期' },
  { type: 'date', name: 'repairTime', displayName: '报修时间', dateType: 'datetime', disabled: "extItem.result != 'Repair'" },
  { type: 'text', name: 'emp', displayName: '巡检人', click: 'pickEmployee()' },
  { type: 'text', name: 'postn', displayName: '巡检岗位', click: 'pickPostnEmployee()' },
  { type: 'text', name: 'orgName', displayName: '负责组织', click: 'pickOrg()' },
  { type: 'textarea', name: 'remark', displayName: '说明', rowNum: 2, focus: "extItem.remark = extItem.remark || extItem.code + '：'" },
  // Any other type is a label alone; what it says can change.
  { type: 'label', displayName: '跟进记录 {{ flowUpList.length }}', click: 'gotoFollowUp()' },
  { type: 'picture', name: 'id', moduleName: 'freezer', candeloldEval: "extItem.result != 'Stopped'", addcommentsEval: 'false' },

  { type: 'button', name: 'save', displayName: '保存', url: '/qz/freezerCheck/upsert' },
  { type: 'button', name: 'delete', displayName: '删除', url: '/qz/freezerCheck/deleteById' },
  { type: 'button', name: 'writeFollowUp', displayName: '写跟进', titleName: '网点', moduleType: 'accnt' },
  { type: 'button', name: 'writeFollowUp', displayName: '看跟进', icon: 'clock', titleName: '网点', moduleType: 'accnt', invokeMethod: 'gotoFollowUp()' },
  { type: 'button', name: 'writeFollowUp', displayName: '换网点', icon: 'map-pin', titleName: '网点', moduleType: 'accnt', invokeMethod: 'pickAccount(extItem.acctId)' },
]
