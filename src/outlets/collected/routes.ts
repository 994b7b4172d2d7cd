import { screen, type Page, type PageFor, type Routes } from '@/app/pages'
import type { AtAccount, OfRecord } from '@/records/collecting'
import type { Place } from './info'
import type { KindName, ListedName } from './kinds'

declare module '@/app/pages' {
  interface Pages {
    'html/visit/visit.detail.step.cg': AtAccount
    'html/visit/add.competing.goods': AtAccount
    'html/visit/product.cg.item': OfRecord
    'html/visit/visit.detail.step.sos': AtAccount
    'html/visit/add.sos': AtAccount
    'html/visit/SOS.item': OfRecord
    'html/visit/visit.detail.step.paving': AtAccount
    'html/visit/add.paving': AtAccount
    'html/visit/paving.item': OfRecord
    'html/visit/add.device': AtAccount

    'html/dealerVisit/dealer.detail.step.cg': AtAccount
    'html/dealerVisit/dealer.add.competing.goods': AtAccount
    'html/dealerVisit/dealer.product.cg.item': OfRecord
    'html/dealerVisit/dealer.detail.step.sos': AtAccount
    'html/dealerVisit/dealer.add.sos': AtAccount
    'html/dealerVisit/dealer.SOS.item': OfRecord
    'html/dealerVisit/dealer.detail.step.paving': AtAccount
    'html/dealerVisit/dealer.add.paving': AtAccount
    'html/dealerVisit/dealer.paving.item': OfRecord

    'html/dot/SOS.item': OfRecord
    'html/dot/device.item': OfRecord
    'html/dot/distribution.item': OfRecord
    'html/dot/product.item': OfRecord
    'html/DMS/dot/SOS.item': OfRecord
    'html/DMS/dot/device.item': OfRecord
    'html/DMS/dot/distribution.item': OfRecord
    'html/DMS/dot/product.item': OfRecord
    'html/kaStore/SOS.item': OfRecord
    'html/kaStore/device.item': OfRecord
    'html/kaStore/distribution.item': OfRecord
    'html/kaStore/product.item': OfRecord
  }
}

const list = (name: ListedName, place: Place, add: PageFor<AtAccount>, item: PageFor<OfRecord>): Page =>
  screen(() => import('./list.vue'), { name, place, add, item })
const record = (form: 'add' | 'edit') => (kind: KindName, place: Place): Page => screen(() => import('./record.vue'), { kind, form, place })
const add = record('add')
const edit = record('edit')
const choice = screen(() => import('@/pickers/ValuePick.vue'), { kind: 'choice' })

export const routes: Routes = {
  'html/visit/visit.detail.step.cg': list('competing', 'visit', 'html/visit/add.competing.goods', 'html/visit/product.cg.item'),
  'html/visit/add.competing.goods': add('competing', 'visit'),
  'html/visit/product.cg.item': edit('competing', 'visit'),
  'html/visit/select.competing.goods': choice,
  'html/visit/visit.detail.step.sos': list('shelfShare', 'visit', 'html/visit/add.sos', 'html/visit/SOS.item'),
  'html/visit/add.sos': add('shelfShare', 'visit'),
  'html/visit/SOS.item': edit('shelfShare', 'visit'),
  'html/visit/select.sos': choice,
  'html/visit/visit.detail.step.paving': list('paving', 'visit', 'html/visit/add.paving', 'html/visit/paving.item'),
  'html/visit/add.paving': add('paving', 'visit'),
  'html/visit/paving.item': edit('paving', 'visit'),
  'html/visit/add.device': add('device', 'visit'),

  'html/dealerVisit/dealer.detail.step.cg':
    list('competing', 'dealerVisit', 'html/dealerVisit/dealer.add.competing.goods', 'html/dealerVisit/dealer.product.cg.item'),
  'html/dealerVisit/dealer.add.competing.goods': add('competing', 'dealerVisit'),
  'html/dealerVisit/dealer.product.cg.item': edit('competing', 'dealerVisit'),
  'html/dealerVisit/dealer.select.competing.goods': choice,
  'html/dealerVisit/dealer.detail.step.sos': list('shelfShare', 'dealerVisit', 'html/dealerVisit/dealer.add.sos', 'html/dealerVisit/dealer.SOS.item'),
  'html/dealerVisit/dealer.add.sos': add('shelfShare', 'dealerVisit'),
  'html/dealerVisit/dealer.SOS.item': edit('shelfShare', 'dealerVisit'),
  'html/dealerVisit/dealer.select.sos': choice,
  'html/dealerVisit/dealer.detail.step.paving': list('paving', 'dealerVisit', 'html/dealerVisit/dealer.add.paving', 'html/dealerVisit/dealer.paving.item'),
  'html/dealerVisit/dealer.add.paving': add('paving', 'dealerVisit'),
  'html/dealerVisit/dealer.paving.item': edit('paving', 'dealerVisit'),

  'html/dot/SOS.item': edit('shelfShare', 'outlet'),
  'html/dot/device.item': edit('device', 'outlet'),
  'html/dot/distribution.item': edit('paving', 'outlet'),
  'html/dot/product.item': edit('competing', 'outlet'),
  'html/DMS/dot/SOS.item': edit('shelfShare', 'outlet'),
  'html/DMS/dot/device.item': edit('device', 'outlet'),
  'html/DMS/dot/distribution.item': edit('paving', 'outlet'),
  'html/DMS/dot/product.item': edit('competing', 'outlet'),
  'html/kaStore/SOS.item': edit('shelfShare', 'kaStore'),
  'html/kaStore/device.item': edit('device', 'kaStore'),
  'html/kaStore/distribution.item': edit('paving', 'kaStore'),
  'html/kaStore/product.item': edit('competing', 'kaStore'),
}
