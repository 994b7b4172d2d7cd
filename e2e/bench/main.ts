/*
 * Runs the measurements named on the command line, or the whole table if none is named, one after
 * another between setup and clean-up.
 */
import setup from '../setup.ts'
import { openWorld, type World } from '../world.ts'
import { frame } from './frame.ts'
import { offline } from './offline.ts'
import { orders } from './orders.ts'
import { pickers } from './pickers.ts'
import { products } from './products.ts'
import { reports } from './reports.ts'

/**
 * Opens a world for a bench that expects one and closes it even if the bench throws; the others
 * open their own.
 */
const inWorld = (bench: (world: World) => Promise<void>) => async () => {
  const world = await openWorld()
  try {
    await bench(world)
  } finally {
    await world.close()
  }
}

/** The measurements by name; `npm run bench -- frame` runs one of them. */
const benches: Record<string, () => Promise<void>> = { frame: inWorld(frame), pickers, offline, orders: inWorld(orders), products, reports: inWorld(reports) }

const wanted = process.argv.slice(2)
const end = await setup()
try {
  for (const [name, bench] of Object.entries(benches)) if (!wanted.length || wanted.includes(name)) await bench()
} finally {
  await end()
}
