/*
 * Mounts the one component named by the show parameter, together with a page stack, wait mask and
 * dialogs, and provides an empty list of stacks.
 */
import '@/styles/app.css'
import { createApp, h, shallowReactive, type Component } from 'vue'
import '@/shell/routes'
import { configure } from '@/app/config'
import DialogHost from '@/components/DialogHost.vue'
import { STACKS } from '@/components/keys'
import PageStack from '@/components/PageStack.vue'
import WaitMask from '@/components/WaitMask.vue'
import { homepageNavigator } from '@/navigation/container'
import { startApp } from '@/shell/start'

/** Shows the component that the address names, with what the main page lays over its screens. */
const components = import.meta.glob<{ default: Component }>('./*.vue')
const name = new URLSearchParams(location.search).get('show')

await configure()
await startApp()
/**
 * The glob is lazy, so the component's module is loaded only here, after configuration and start
 * have finished.
 */
const { default: component } = await components[`./${name}.vue`]!()
createApp(() => [h(component), h(PageStack, { stack: homepageNavigator }), h(WaitMask), h(DialogHost)])
  .provide(STACKS, shallowReactive([]))
  .mount('#app')
