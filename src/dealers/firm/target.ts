import type { Rows } from '@/forms/row'
import type { Target } from './tabs'

/** Targets are known by this text: of volume, or else of outlets. */
const ofVolume = ({ targetType }: Target) => targetType === '销量目标'

export const targetRows: Rows<Target> = [
  { kind: 'show', name: 'targetType', label: '目标类型', lovType: 'QZ_TARGET_TYPE' },
  { kind: 'show', name: 'brand', label: '品类' },
  { kind: 'show', label: '目标数量', as: (target) => (ofVolume(target) ? target.saleTargetNumber : target.storeTargetNumber) },
  { kind: 'show', label: '目标达成', as: (target) => (ofVolume(target) ? target.saleAchievement : target.storeAchievement) },
  { kind: 'show', name: 'reachProportion', label: '达成比例' },
  { kind: 'show', name: 'lastUpdated', label: '最后更新时间' },
]
