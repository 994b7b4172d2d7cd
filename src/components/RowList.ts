import {
  computed, defineComponent, Fragment, h, isReactive, onScopeDispose, reactive, ref, toRaw, watch, watchEffect,
  type PropType, type SlotsType, type VNodeChild,
} from 'vue'

type Row = object
type DrawRow = (scope: { row: Row; index: number }) => VNodeChild

/** Rows are drawn in blocks: a further page draws its own block and leaves the others alone. */
const BLOCK = 10

/** So many blocks lie in one of a hundred rows, which the browser passes over at a glance while it is out of sight. */
const OUTER = 10

/** Blocks drawn at once. The others follow while the phone has nothing else to do, so that a long list opens without a pause. */
const AT_ONCE = 2

/**
 * A phone busy with scrolling is never idle, and then the rows are needed most: each block waits so many
 * milliseconds at most. Any longer, and they would fall behind a thumb that flings the list.
 */
const SOON = { timeout: 25 }

/** Older web views don't tell when they are idle. */
const whenIdle = globalThis.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 16))

/** Draws its rows anew only when they are others, or what they show changes. */
export const RowBlock = defineComponent({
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

const OuterBlock = defineComponent({
  props: {
    blocks: { type: Array as PropType<Row[][]>, required: true },
    start: { type: Number, required: true },
    draw: { type: Function as PropType<DrawRow>, required: true },
  },
  setup: (props) => () =>
    h(
      'div',
      { class: 'row-blocks', style: { '--blocks': props.blocks.length } },
      props.blocks.map((rows, i) => h(RowBlock, { key: i, rows, start: props.start + i * BLOCK, draw: props.draw })),
    ),
})

/** The part as it was before, where it holds the same: it is not drawn again. */
export const keepSame = <T>(part: T[], before: T[] | undefined): T[] =>
  before?.length === part.length && part.every((one, at) => one === before[at]) ? before : part

const cut = <T>(list: T[], size: number, before: T[][] = []): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, i) => keepSame(list.slice(i * size, (i + 1) * size), before[i]))

const RowList = defineComponent({
  name: 'RowList',
  props: { rows: { type: Array as PropType<Row[]>, required: true } },
  slots: Object as SlotsType<{ default: { row: Row; index: number } }>,
  setup(props, { slots }) {
    const blocks = computed<Row[][]>((before) => {
      // Looks at one row, and so hears of every change of the list without a look at all of them.
      props.rows.some(Boolean)
      return cut(toRaw(props.rows), BLOCK, before)
    })
    const drawn = ref(AT_ONCE)
    // Another list, such as the result of a search, begins anew.
    watch(() => props.rows[0], () => (drawn.value = AT_ONCE))
    const outer = computed<Row[][][]>((before) => cut(blocks.value.slice(0, drawn.value), OUTER, before))
    // Always the same function, which listens to no change of the list: every block would be drawn again.
    const draw: DrawRow = ({ row, index }) => slots.default?.({ row: isReactive(toRaw(props).rows) ? reactive(row) : row, index })
    let isGone = false
    watchEffect(() => {
      // One ahead: a further page then shows at once.
      if (drawn.value <= blocks.value.length) whenIdle(() => isGone || drawn.value++, SOON)
    })
    onScopeDispose(() => (isGone = true))
    return () => outer.value.map((own, i) => h(OuterBlock, { key: i, blocks: own, start: i * OUTER * BLOCK, draw }))
  },
})

/** The rows of a list, however many, drawn by the default slot. */
export default RowList as unknown as new <R extends object>(props: { rows: R[] }) => {
  $props: { rows: R[] }
  $slots: { default(scope: { row: R; index: number }): unknown }
}
