/*
 * Ties the paths of the arrival screens to components that are loaded on demand, and declares what
 * each page receives and what the address picker answers. The id to be marked in the picker
 * travels through the shared root state.
 */
import { screen, type Routes } from '@/app/pages'
import { root } from '@/app/state'
import type { PickerKind } from '@/pickers/pick.controller'
import type { Id } from '@/pickers/protocol'
import { dealerAddresses, type DealerAddress } from '../addresses'
import type { ShippingOrder } from './records'

declare module '@/app/state' {
  interface Shared {
    /** The back office's id of the address that is marked when the list opens. */
    currentSelectMapping: Id
  }
}
declare module '@/app/pages' {
  interface Pages {
    'html/DMS/arrival/arrival.item': ShippingOrder
    'html/DMS/arrival/arrival.detail': undefined
  }
}
declare module '@/pickers/protocol' {
  interface Pickers {
    /** Null takes the caller's address away. */
    'html/DMS/arrival/address.list': Opens<DealerAddress | null, 'currentSelectMapping'>
  }
}

/**
 * Differs from the general address list in marking a row by siebelId, since that is the id the
 * arrival filter keeps. An empty id becomes undefined.
 */
const addresses: PickerKind<DealerAddress> = {
  ...dealerAddresses, searchModel: 'arrivalAddressList', currentKey: 'siebelId', current: () => root.currentSelectMapping || undefined,
}

export const routes: Routes = {
  'html/DMS/arrival/arrival.main': () => import('./list.vue'),
  'html/DMS/arrival/arrival.item': () => import('./item.vue'),
  'html/DMS/arrival/arrival.detail': () => import('./lines.vue'),
  'html/DMS/arrival/address.list': screen(() => import('../RowPick.vue'), { kind: addresses }),
}
