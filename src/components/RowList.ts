import {
  computed, defineComponent, Fragment, h, isReactive, onScopeDispose, reactive, ref, toRaw, watch, watchEffect,
  type PropType, type SlotsType, type VNodeChild,
} from 'vue'

type Row = object
type DrawRow = (scope: { row: Row; index: number }) => VNodeChild

/** Rows are drawn in blocks: a further page draws its own block and leaves the others alone. */
const BLOCK = 10

/** Blocks drawn at once. The others follow while the phone has nothing else to do, so that a long list opens without a pause. */
const AT_ONCE = 2

/** Blocks that follow each time. One by one they would fall behind a thumb that flings the list. */
const STEP = 2

/** A phone busy with scrolling is never idle, and then the rows are needed most: they wait so many milliseconds at most. */
const SOON = { timeout: 50 }

/** Older web views don't tell when they are idle. */
const whenIdle = globalThis.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 16))

const RowBlock = defineComponent({
  props: {
    rows: { type: Array as PropType<Row[]>, required: true },
    start: { type: Number, required: true },
    draw: { type: Function as PropType<DrawRow>, required: true },
  },
  setup: (props) => () =>
    h(
      'div',
      { class: 'row-block' },
      props.rows.map((row, i) => {
        // New records have none yet, or an empty one.
        const key = (row as { id?: string }).id || i
        return h(Fragment, { key }, [props.draw({ row, index: props.start + i })])
      }),
    ),
})

interface Block {
  /** The list's rows as they are, to tell whether they are still the same. */
  part: Row[]
  rows: Row[]
}

const RowList = defineComponent({
  name: 'RowList',
  props: { rows: { type: Array as PropType<Row[]>, required: true } },
  slots: Object as SlotsType<{ default: { row: Row; index: number } }>,
  setup(props, { slots }) {
    const blocks = computed<Block[]>((before = []) => {
      const rows = toRaw(props.rows)
      // Looks at one row, and so hears of every change of the list without a look at all of them.
      props.rows.some(Boolean)
      const shown = (row: Row) => (isReactive(props.rows) ? reactive(row) : row)
      return Array.from({ length: Math.ceil(rows.length / BLOCK) }, (_, i) => {
        const part = rows.slice(i * BLOCK, (i + 1) * BLOCK)
        const old = before[i]
        const isSame = old?.part.length === part.length && part.every((row, at) => row === old.part[at])
        return isSame ? old : { part, rows: part.map(shown) }
      })
    })
    const drawn = ref(AT_ONCE)
    // Another list, such as the result of a search, begins anew.
    watch(() => props.rows[0], () => (drawn.value = AT_ONCE))
    // Always the same function: a new one would draw every block again.
    const draw: DrawRow = (scope) => slots.default?.(scope)
    let isGone = false
    watchEffect(() => {
      // One ahead: a further page then shows at once.
      if (drawn.value <= blocks.value.length) whenIdle(() => isGone || (drawn.value += STEP), SOON)
    })
    onScopeDispose(() => (isGone = true))
    return () =>
      blocks.value.slice(0, drawn.value).map(({ rows }, i) => h(RowBlock, { key: i, rows, start: i * BLOCK, draw }))
  },
})

/** The rows of a list, however many, drawn by the default slot. */
export default RowList as unknown as new <R extends object>(props: { rows: R[] }) => {
  $props: { rows: R[] }
  $slots: { default(scope: { row: R; index: number }): unknown }
}
