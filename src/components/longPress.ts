/** One finger at a time rests on something. */
let timer: ReturnType<typeof setTimeout> | undefined
const lift = () => clearTimeout(timer)

/** What an element hears of, so that `run` is called once a finger has rested on it: `v-on="longPress(remove)"`. */
export const longPress = (run: () => void) => ({
  pointerdown() {
    lift()
    timer = setTimeout(run, 600)
  },
  pointerup: lift,
  pointercancel: lift,
  pointerleave: lift,
  // Phones offer to copy or to save instead.
  contextmenu: (event: Event) => event.preventDefault(),
})
