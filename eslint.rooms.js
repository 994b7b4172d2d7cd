import { relative, resolve } from 'node:path'

/** The rooms of `src` in their order: each imports only from those before it, and areas never from each other. */
const SHARED = [
  'styles', 'platform', 'app', 'services', 'filters', 'components', 'offline', 'navigation', 'lists', 'photos', 'pickers',
  'forms', 'goods', 'records', 'onsite', 'charts',
]
const AREAS = [
  'visits', 'outlets', 'costs', 'orders', 'vanSales', 'purchasing', 'dealers', 'customers', 'sales', 'reports',
  'collaboration', 'settings', 'maps', 'configured',
]
const PAGES = ['shell', 'login']

const rankOf = (room) => {
  if (SHARED.includes(room)) return SHARED.indexOf(room)
  if (AREAS.includes(room)) return SHARED.length
  return PAGES.includes(room) ? SHARED.length + 1 : undefined
}

const src = resolve(import.meta.dirname, 'src')
const roomOf = (path) => relative(src, path).split(/[\\/]/)[0]
/** What lies outside the rooms: tests, their kit, the worker that keeps files. */
const isOutside = (room) => /^\.\.|\./.test(room)
const isUnknown = (room) => !isOutside(room) && rankOf(room) === undefined
const unknown = (room) => `"${room}" has no place in the order of rooms (eslint.rooms.js).`

function problemOf(file, specifier) {
  if (!specifier.startsWith('@/') && !specifier.startsWith('.')) return undefined
  const target = specifier.startsWith('@/') ? resolve(src, specifier.slice(2)) : resolve(file, '..', specifier)
  const [room, other] = [roomOf(file), roomOf(target)]
  if (room === other || isOutside(room) || isOutside(other)) return undefined
  if (isUnknown(other)) return unknown(other)
  if (rankOf(other) < rankOf(room)) return undefined
  const reason = rankOf(other) === rankOf(room) ? 'areas do not know each other' : `"${other}" comes after "${room}"`
  return `"${room}" must not import from "${other}": ${reason}. What both need moves up into a shared room.`
}

/** Holds the order of rooms, for static and for late imports. */
export const rooms = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const room = roomOf(context.filename)
    if (isUnknown(room)) return { Program: (node) => context.report({ node, message: unknown(room) }) }
    const check = (source) => {
      const message = source && typeof source.value === 'string' && problemOf(context.filename, source.value)
      if (message) context.report({ node: source, message })
    }
    const declared = ({ source }) => check(source)
    return { ImportDeclaration: declared, ExportNamedDeclaration: declared, ExportAllDeclaration: declared, ImportExpression: declared, TSImportType: declared }
  },
}
