const INK = '#16202b'
const WHITE = '#ffffff'

/** The stages of a sale, from the widest row down: their colour, and that of the text on it, which must be read in the sun. */
const STAGES = [
  ['初步接洽', '#91C7AE', INK],
  ['需求确定', '#D48265', INK],
  ['方案/报价', '#C23531', WHITE],
  ['谈判/合同', '#2F4554', WHITE],
  ['成交', '#61A0A8', INK],
] as const

export interface Stage {
  stageType: string
  num: number | string
  rate: number | string
}

interface FunnelRow {
  stage: string
  colour: string
  ink: string
  percent: string
  count: string
}

/** What stands in the rows. The shares are whole together: the last one that came takes what the others leave. */
export function funnelRows(stages: readonly Stage[]): FunnelRow[] {
  const rows = STAGES.map(([stage, colour, ink]) => ({ stage, colour, ink, percent: '0%', count: '0' }))
  let before = 0
  stages.forEach(({ stageType, num, rate }, at) => {
    const row = rows.find(({ stage }) => stage === stageType)
    if (row) Object.assign(row, { count: String(num), percent: `${at === stages.length - 1 ? 100 - before : rate}%` })
    before += Math.trunc(Number(rate)) || 0
  })
  return rows
}

type Point = readonly [x: number, y: number]
const LEFT = 25
const TOP = 20

/** The corners of a row, from the top left on. Offsets and gaps keep their size on every screen. */
export function corners(row: number, ratio: number): Point[] {
  const [height, width, inset] = [34 * ratio, 170 * ratio, 16 * ratio]
  const [left, right, top] = [LEFT + row * (inset + 1), LEFT + width - row * (inset + 1), TOP + row * (height + 1)]
  // The last one doesn't narrow.
  const narrows = row < STAGES.length - 1 ? inset : 0
  return [[left, top], [right, top], [right - narrows, top + height], [left + narrows, top + height]]
}

/** Dots of the screen for each one of the page. */
const getPixelRatio = (): number => globalThis.devicePixelRatio || 1

export function drawFunnel(canvas: HTMLCanvasElement, rows: readonly FunnelRow[]): void {
  const pen = canvas.getContext('2d')
  if (!pen) return
  const ratio = Math.max(1, getPixelRatio())
  const { width, height } = canvas
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` })
  Object.assign(canvas, { width: width * ratio, height: height * ratio })

  rows.forEach(({ colour }, at) => {
    pen.beginPath()
    corners(at, ratio).forEach(([x, y]) => pen.lineTo(x, y))
    pen.closePath()
    Object.assign(pen, { strokeStyle: WHITE, lineWidth: 1, fillStyle: colour })
    pen.stroke()
    pen.fill()
  })
  pen.font = `${12 * ratio}px ${getComputedStyle(canvas).fontFamily}`
  const [step, width0] = [34 * ratio, 170 * ratio]
  const write = (colour: string, text: string, x: number, y: number) => {
    pen.fillStyle = colour
    pen.fillText(text, x, y)
  }
  rows.forEach(({ percent, stage, count, ink }, at) => {
    write(ink, percent, LEFT + width0 / 2 - 10, TOP + step / 2 + 5 + at * step)
    write(INK, `${stage}  ${count}个`, LEFT + width0 + (at === rows.length - 1 ? 15 : 5), TOP + step / 2 + 15 + at * step)
  })
}
