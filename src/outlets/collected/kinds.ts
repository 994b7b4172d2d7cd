import type { RecordEditor } from '@/records/editor'
import { competing } from './competing'
import { device } from './device'
import type { CollectInfo, Place } from './info'
import { paving } from './paving'
import { shelfShare } from './shelfShare'

/** The forms of one kind of what is collected: for new records and for stored ones. */
export interface Kind {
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
