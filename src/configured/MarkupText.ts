import type { FunctionalComponent } from 'vue'
import type { Scope } from './expression'
import { template, type Draw } from './template'

const read = new Map<string, Draw>()

/** A text of the CRM web server, which can hold markup and values. */
const MarkupText: FunctionalComponent<{ text: string; scope: Scope }> = ({ text, scope }) => {
  const draw = read.get(text) ?? template(text)
  read.set(text, draw)
  return draw(scope)
}
MarkupText.props = ['text', 'scope']

export default MarkupText
