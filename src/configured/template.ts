import { h, type VNodeChild } from 'vue'
import { evaluate, parse, type Scope } from './expression'

/** Shows a template with the values of a scope. */
export type Draw = (scope: Scope) => VNodeChild

/** The elements that a template can use: those that only show something. */
const TAGS = new Set([
  'b', 'br', 'div', 'em', 'h3', 'h4', 'hr', 'i', 'li', 'ol', 'p', 'small', 'span', 'strong', 'sub', 'sup', 'table', 'tbody', 'td', 'th', 'tr', 'u', 'ul',
])
/** Their text is not meant for the reader. */
const SILENT = new Set(['iframe', 'noembed', 'noframes', 'noscript', 'object', 'script', 'style', 'svg', 'template', 'title', 'xmp'])

/**
 * Reads markup of the CRM web server: text with `{{ expression | filter:argument }}`, elements with a
 * `class`, which can hold the same, and with the condition `data-if="expression"`. The page gets elements
 * of the app's own making, so that nothing else of the markup can reach it, and every value is text.
 * Throws where an expression can't be read.
 */
export const template = (markup: string): Draw => inside(new DOMParser().parseFromString(markup, 'text/html').body)

function inside(element: Element): Draw {
  const parts = [...element.childNodes].map(read)
  return (scope) => parts.map((draw) => draw(scope))
}

function read(node: Node): Draw {
  if (node.nodeType === Node.TEXT_NODE) return text(node.textContent ?? '')
  if (node.nodeType !== Node.ELEMENT_NODE) return () => undefined
  const element = node as Element
  const tag = element.localName
  if (SILENT.has(tag)) return () => undefined
  const content = inside(element)
  if (!TAGS.has(tag)) return content
  const className = text(element.getAttribute('class') ?? '')
  const condition = element.getAttribute('data-if') ?? 'true'
  parse(condition)
  return (scope) => (value(condition, scope) ? h(tag, { class: className(scope) || undefined }, [content(scope)]) : undefined)
}

function text(written: string): (scope: Scope) => string {
  // Every second part lay between the brackets.
  const parts = written.split(/\{\{([^]*?)\}\}/)
  parts.forEach((part, i) => i % 2 && parse(part))
  return (scope) => parts.map((part, i) => (i % 2 ? shown(value(part, scope)) : part)).join('')
}

const shown = (value: unknown): string => (value == null || typeof value === 'object' ? '' : String(value))

/** One record that an expression can't cope with must not blank the others. */
function value(expression: string, scope: Scope): unknown {
  try {
    return evaluate(expression, scope)
  } catch (error) {
    console.warn(`${expression}:`, error)
    return undefined
  }
}
