import { openWorld } from '../world.ts'
import { frame } from './frame.ts'

/** The measurements by name; `npm run bench -- frame` runs one of them. */
const benches = { frame }

const wanted = process.argv.slice(2)
for (const [name, bench] of Object.entries(benches)) {
  if (wanted.length && !wanted.includes(name)) continue
  const world = await openWorld()
  try {
    await bench(world)
  } finally {
    await world.close()
  }
}
