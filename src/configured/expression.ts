import jsep, { type CoreExpression, type Expression } from 'jsep'
import { toRaw } from 'vue'
import * as filters from '@/filters'

// What the CRM web server writes about a screen: conditions, texts and what a tap does. None of it is
// run as program code. It is read into a tree, and the tree can do what is written here and nothing else.

jsep.addBinaryOp('=', 0.9, true)
// A single bar begins a display filter.
jsep.removeBinaryOp('|')

export type Published = Record<string, (...given: never[]) => unknown>

/** What an expression can reach. */
export interface Scope {
  /** Its names are the fields of this state. */
  state: object
  /** The functions that it can call. */
  published?: Published
  /** The record whose fields it can set. */
  record?: object
}

interface Parsed {
  value: CoreExpression
  filters: { name: string; given: CoreExpression[] }[]
}

const known = new Map<string, Parsed>()

/** Reads an expression: `item.price | cny`, `extItem.status === 'Y'`. Throws where it isn't one. */
export function parse(text: string): Parsed {
  let parsed = known.get(text)
  if (!parsed) {
    const [value = '', ...rest] = split(text, '|')
    parsed = {
      value: jsep(value) as CoreExpression,
      filters: rest.map((filter) => {
        const [name = '', ...given] = split(filter, ':')
        return { name: name.trim(), given: given.map((one) => jsep(one) as CoreExpression) }
      }),
    }
    known.set(text, parsed)
  }
  return parsed
}

/** Cuts at the separators that lie neither in a text nor in brackets. */
function split(text: string, separator: string): string[] {
  const parts = ['']
  let depth = 0
  for (const [token] of text.matchAll(/'(?:\\.|[^'\\])*'|"(?:\\.|[^"\\])*"|\|\||[^]/g)) {
    if (token === separator && depth === 0) {
      parts.push('')
      continue
    }
    if (token === '(' || token === '[') depth++
    if (token === ')' || token === ']') depth--
    parts.push(parts.pop()! + token)
  }
  return parts
}

export function evaluate(text: string, scope: Scope): unknown {
  const { value, filters } = parse(text)
  return filters.reduce((shown, { name, given }) => display(name, shown, given.map((one) => run(one, scope))), run(value, scope))
}

function display(name: string, value: unknown, given: unknown[]): unknown {
  const filter = own(filters, name) as ((...given: unknown[]) => unknown) | undefined
  if (!filter) throw new Error(`unknown filter: ${name}`)
  // A filter of lists takes rows out of the list that it is given.
  return filter(Array.isArray(value) ? [...value] : value, ...given)
}

const own = <T extends object>(table: T | undefined, name: string) =>
  table && Object.hasOwn(table, name) ? table[name as keyof T] : undefined

type Binary = (a: never, b: never) => unknown

const BINARY: Record<string, Binary> = {
  '===': (a: unknown, b: unknown) => a === b,
  '!==': (a: unknown, b: unknown) => a !== b,
  // eslint-disable-next-line eqeqeq -- records hold "1" as well as 1
  '==': (a: unknown, b: unknown) => a == b,
  // eslint-disable-next-line eqeqeq
  '!=': (a: unknown, b: unknown) => a != b,
  '<': (a: number, b: number) => a < b,
  '<=': (a: number, b: number) => a <= b,
  '>': (a: number, b: number) => a > b,
  '>=': (a: number, b: number) => a >= b,
  // A field that the record lacks adds nothing.
  '+': (a: number | undefined, b: number | undefined) => (a == null ? b : b == null ? a : a + b),
  '-': (a: number, b: number) => a - b,
  '*': (a: number, b: number) => a * b,
  '/': (a: number, b: number) => a / b,
  '%': (a: number, b: number) => a % b,
}

const UNARY: Record<string, (value: never) => unknown> = {
  '!': (value: unknown) => !value,
  '-': (value: number) => -value,
  '+': (value: unknown) => Number(value),
}

function run(expression: Expression, scope: Scope): unknown {
  const node = expression as CoreExpression
  const value = (part: Expression) => run(part, scope)
  switch (node.type) {
    case 'Literal':
      return node.value
    case 'Identifier':
      return read(scope.state, node.name)
    case 'MemberExpression':
      return read(value(node.object), nameOf(node, scope))
    case 'ConditionalExpression':
      return value(value(node.test) ? node.consequent : node.alternate)
    case 'UnaryExpression':
      return operator(UNARY, node.operator)(value(node.argument) as never)
    case 'BinaryExpression':
      if (node.operator === '=') return assign(node.left as CoreExpression, value(node.right), scope)
      if (node.operator === '&&') return value(node.left) && value(node.right)
      if (node.operator === '||') return value(node.left) || value(node.right)
      return operator(BINARY, node.operator)(value(node.left) as never, value(node.right) as never)
    case 'CallExpression': {
      const name = node.callee.type === 'Identifier' ? String(node.callee.name) : ''
      const called = own(scope.published, name)
      if (!called) throw new Error(`not a published function: ${name}`)
      return called(...(node.arguments.map(value) as never[]))
    }
    case 'Compound':
      return node.body.map(value).at(-1)
    default:
      throw new Error(`not allowed: ${node.type}`)
  }
}

function operator<T>(table: Record<string, T>, sign: string): T {
  const found = own(table, sign)
  if (!found) throw new Error(`not allowed: ${sign}`)
  return found
}

type Member = Extract<CoreExpression, { type: 'MemberExpression' }>

const nameOf = ({ computed, property }: Member, scope: Scope): string =>
  String(computed ? run(property, scope) : property.name)

/** A field of a record, a list or a screen. What is missing there, or no data, is undefined. */
function read(object: unknown, name: string): unknown {
  if (object == null || typeof object === 'function') return undefined
  // Read first: a screen is drawn anew when a field that it looked for appears.
  const value = (object as Record<string, unknown>)[name]
  return typeof value !== 'function' && isData(object, name) ? value : undefined
}

/**
 * A screen hands down the fields of the screens above it. What a class or the language hands down lies
 * on an object with a `constructor`, and is out of reach.
 */
function isData(object: unknown, name: string): boolean {
  for (let at: unknown = Object(object); at; at = Object.getPrototypeOf(at)) {
    if (Object.hasOwn(at, name)) return !Object.hasOwn(at, 'constructor')
  }
  return false
}

function assign(target: CoreExpression, value: unknown, scope: Scope): unknown {
  const { record } = scope
  const isField = target.type === 'MemberExpression' && record && toRaw(run(target.object, scope)) === toRaw(record)
  const name = isField ? nameOf(target, scope) : ''
  if (!isField || name in Object.prototype) throw new Error('only fields of the record can be set')
  return ((record as Record<string, unknown>)[name] = value)
}
