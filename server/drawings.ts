import type { Row } from './store.ts'

// What the demo shows in place of photos: drawings of products, and of how they are displayed in shops.

const escaped = (text: unknown) => String(text ?? '').replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

const frame = (width: number, height: number, ground: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" font-family="sans-serif" text-anchor="middle">` +
  `<rect width="${width}" height="${height}" fill="${ground}"/>${content}</svg>`

/** Ground and label, by the class of the goods. */
const COLOURS: Record<string, readonly [string, string]> = {
  Normal: ['#e6f0fa', '#2a6db0'],
  Fresh: ['#e4f4ea', '#2e8b57'],
  Yogurt: ['#fdeaf0', '#c2527a'],
  Drink: ['#fdf1e0', '#c07a2a'],
}

/** Outlines of the packages on a field of 240 by 240, by the unit that is sold. */
const PACKAGES: Record<string, string> = {
  Box: 'M78 66l16-24h52l16 24v134H78z',
  Bottle: 'M104 30h32v30l20 26v106q0 10-10 10H94q-10 0-10-10V86l20-26z',
  Cup: 'M66 78h108l-12 118q-1 8-9 8H87q-8 0-9-8z',
  Bag: 'M72 48q48 12 96 0l6 150q-54 12-108 0z',
}

/** A product; `view` 'case' shows the carton in which it comes. */
export function drawProduct({ prodName, abbreviation, prodBigCategory, minUnit, modelName }: Row, view?: string): string {
  const [ground, colour] = COLOURS[String(prodBigCategory)] ?? COLOURS.Normal!
  const name = escaped(String(abbreviation || prodName).slice(0, 7))
  if (view === 'case') {
    return frame(240, 240, ground,
      `<path d="M40 84l28-24h132l-24 24z" fill="#d9b98a"/><path d="M176 84l24-24v112l-24 28z" fill="#b8935f"/><path d="M40 84h136v116H40z" fill="#caa673"/>` +
      `<path d="M40 120h136v44H40z" fill="${colour}"/><text x="108" y="149" font-size="18" fill="#fff">${name}</text><text x="108" y="188" font-size="13" fill="#5c4526">${escaped(modelName)}</text>`)
  }
  return frame(240, 240, ground,
    `<ellipse cx="120" cy="206" rx="62" ry="8" fill="#000" opacity=".1"/><path d="${PACKAGES[String(minUnit)] ?? PACKAGES.Box}" fill="#fff" stroke="${colour}" stroke-width="3"/>` +
    `<path d="M82 104h76v60H82z" fill="${colour}"/><text x="120" y="130" font-size="17" fill="#fff">青竹</text><text x="120" y="151" font-size="${name.length > 5 ? 10 : 13}" fill="#fff">${name}</text>`)
}

/** Colour of the decoration, by the value list `COLOR_PREFERENCE`. */
const DECORATION: Record<string, string> = { Blue: '#3b7dd8', Green: '#3f9a6b', Red: '#d2504f', Yellow: '#e0a83a' }

/** A display in a shop, of so many shelves, each `view` from another side. */
export function drawDisplay({ caseName, color, space }: Row, view = 0): string {
  const colour = DECORATION[String(color)] ?? '#3b7dd8'
  const shelves = space === 'Pile' ? 2 : 3
  const goods = Array.from({ length: shelves }, (_, shelf) => {
    const y = 96 + shelf * (180 / shelves)
    const height = 180 / shelves - 18
    const packs = Array.from({ length: 8 - view }, (_one, at) => {
      const width = 320 / (8 - view)
      const fill = (at + shelf + view) % 3 ? '#fff' : colour
      return `<rect x="${40 + at * width}" y="${y}" width="${width - 6}" height="${height}" rx="3" fill="${fill}" stroke="${colour}"/>`
    })
    return `${packs.join('')}<rect x="30" y="${y + height}" width="340" height="7" fill="#8a97a5"/>`
  })
  return frame(400, 300, '#eef1f5',
    `<rect x="30" y="24" width="340" height="54" rx="6" fill="${colour}"/><text x="200" y="59" font-size="24" fill="#fff">${escaped(caseName)}</text>${goods.join('')}`)
}
