/** What can be looked at while it is approved. */
export const RECORDS = [
  'leave', 'plan', 'org', 'address', 'store', 'order', 'dealer', 'shop', 'direct', 'purchase', 'opty', 'quote', 'agreement', 'service', 'credit', 'cost',
] as const
export type RecordKind = (typeof RECORDS)[number]
