/*
 * Gathers the route families into one array, each a function that registers its routes on the api
 * it is given; a family missing from the array registers nothing through it.
 */
import type { Family } from '../family.ts'
import { accounts } from './accounts.ts'
import { geocoder } from './geocoder.ts'
import { home } from './home.ts'
import { images } from './images.ts'
import { notices } from './notices.ts'
import { offline } from './offline.ts'
import { products } from './products.ts'
import { reference } from './reference.ts'
import { reports } from './reports.ts'
import { session } from './session.ts'
import { settings } from './settings.ts'

export const families: Family[] = [session, reference, home, notices, settings, reports, accounts, products, geocoder, images, offline]
