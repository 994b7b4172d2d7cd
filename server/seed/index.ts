/*
 * Fills a data file with demo data by running each seeder once and noting its name in the seeded
 * table. A file with another version number is emptied first, which also removes those notes, so
 * every seeder runs again. After that, the planning step runs on each call, whatever has been
 * seeded before.
 */
import type { Clock } from '../clock.ts'
import type { Store } from '../store.ts'
import { accounts } from './accounts.ts'
import { agreements } from './agreements.ts'
import { approvals, submissions } from './approvals.ts'
import { checkIns } from './attendance.ts'
import { catalogue } from './catalogue.ts'
import { planCoachings } from './coachings.ts'
import { collected } from './collected.ts'
import { configured } from './configured.ts'
import { contacts } from './contacts.ts'
import { costs } from './costs.ts'
import { counts } from './counts.ts'
import { credit } from './credit.ts'
import { customers } from './customers.ts'
import { daily } from './daily.ts'
import { dealers } from './dealers.ts'
import { directOrders } from './directOrders.ts'
import { emails } from './emails.ts'
import { fans } from './fans.ts'
import { fieldwork } from './fieldwork.ts'
import { formerOrders } from './formerOrders.ts'
import { forecasts } from './forecasts.ts'
import { forum } from './forum.ts'
import { knowledge } from './knowledge.ts'
import { leads } from './leads.ts'
import { ledger } from './ledger.ts'
import { news } from './news.ts'
import { opportunities } from './opportunities.ts'
import { orderNotices } from './orderNotices.ts'
import { people } from './people.ts'
import { places } from './places.ts'
import { plans } from './plans.ts'
import { products } from './products.ts'
import { projects } from './projects.ts'
import { purchasing } from './purchasing.ts'
import { questions } from './questions.ts'
import { quotations } from './quotations.ts'
import { relations } from './relations.ts'
import { service } from './service.ts'
import { shipping } from './shipping.ts'
import { statements } from './statements.ts'
import { vanSales } from './vanSales.ts'
import { planAhead, visits } from './visits.ts'
import { workplans } from './workplans.ts'
import { world, type Seeder } from './world.ts'

/** In this order: a seeder may read what those before it have stored. */
const seeders: Record<string, Seeder> = {
  people, accounts, customers, products, news, opportunities, fieldwork, collected, counts, ledger, relations, visits, directOrders, costs, approvals,
  forecasts, places, configured, vanSales, purchasing, plans, shipping, dealers, statements, catalogue, contacts, leads, agreements, orderNotices,
  quotations, credit, formerOrders, daily, knowledge, questions, service, projects, checkIns, workplans, emails, fans, forum, submissions,
}

/** Raise it when a seeder's data has changed: a data file of another version is emptied and seeded anew. */
const VERSION = 28

/** Runs the seeders that this data file has not seen yet, so that an old file gains new families. */
export function seed(store: Store, clock: Clock, bulk = false): void {
  // A fresh file has no version row and takes this path too. Clearing must come before the put, or
  // the new version row would be lost with the rest.
  if (store.get('seeded', 'version')?.number !== VERSION) {
    store.clear()
    store.put('seeded', { id: 'version', number: VERSION })
  }
  // Entries come in the order they are written above, so formerOrders finds the orders that
  // fieldwork stored. The key is also the name noted in the file: a renamed seeder would run a
  // second time on an old one.
  for (const [name, seeder] of Object.entries(seeders)) {
    // A seeder that has run is skipped even if bulk has changed since, so the larger amounts need
    // a file not yet seeded.
    if (store.get('seeded', name)) continue
    // The rows and the note that they exist are written in one transaction, so that neither is
    // kept without the other.
    store.transaction(() => {
      seeder(world(store, clock, name, bulk))
      store.put('seeded', { id: name, created: clock.text() })
    })
  }
  // No note is kept for this step, so both planners must cope with finding rows from an earlier
  // call.
  store.transaction(() => {
    const days = world(store, clock, 'plan', bulk)
    planAhead(days)
    planCoachings(days)
  })
}
