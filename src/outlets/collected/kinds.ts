import type { Line } from '@/components/rowLines'
import type { RecordEditor } from '@/records/editor'
import { competing } from './competing'
import { device } from './device'
import type { CollectInfo, Place } from './info'
import { paving } from './paving'
import { shelfShare } from './shelfShare'

/** One kind of what is collected: its rows in lists, and the forms of new and stored records. */
export interface Kind {
  lines(row: CollectInfo): Line[]
  add(place: Place): RecordEditor<CollectInfo>
  edit(place: Place): RecordEditor<CollectInfo>
}

/** A kind that has a list of its own on visits. */
export interface ListedKind extends Kind {
  /** `add` leads to a new record. `isAlwaysOwn`: see `RecordListKind`. */
  list: { title: string; type: CollectInfo['type']; add: string; isAlwaysOwn?: true }
}

export const listed = { competing, shelfShare, paving } satisfies Record<string, ListedKind>
export const kinds = { ...listed, device }
export type ListedName = keyof typeof listed
export type KindName = keyof typeof kinds
