import { direct } from './direct'
import { sales } from './sales'

export const KINDS = { direct, sales }
export type KindName = keyof typeof KINDS
