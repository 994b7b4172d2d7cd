import type { Customer } from './customer'

/** A company as the business registry tells of it. */
export interface Company {
  name?: string
  /** A code. */
  province?: string
  address?: string
  regist_capi?: string
  start_date?: string
  status?: string
  econ_kind?: string
  scope?: string
  org_no?: string
}

const PROVINCES: Record<string, string> = {
  AH: '安徽', BJ: '北京', CN: '国家工商总局', CQ: '重庆', FJ: '福建', GD: '广东', GS: '甘肃', GX: '广西', GZ: '贵州', HAINAN: '海南', HB: '河北',
  HLJ: '黑龙江', HN: '河南', HUBEI: '湖北', HUNAN: '湖南', JL: '吉林', JS: '江苏', JX: '江西', LN: '辽宁', NMG: '内蒙古', NX: '宁夏', QH: '青海',
  SC: '四川', SD: '山东', SH: '上海', SHANXI: '陕西', SX: '山西', TJ: '天津', XJ: '新疆', XZ: '西藏', YN: '云南', ZJ: '浙江',
}

export const exchangeProvince = (code = ''): string => (Object.hasOwn(PROVINCES, code) ? PROVINCES[code]! : '')

/** What a customer takes over. */
export const factsOf = ({ name, province, address, regist_capi, start_date, status, econ_kind, scope, org_no }: Company): Customer => ({
  acctName: name, province: exchangeProvince(province), address, regist_capi, start_date, manage_status: status, econ_kind, scope, org_no,
})
