import { inject, type Component, type InjectionKey } from 'vue'
import type { OpenPage, PageStack } from '@/app/stack'

/** Takes the page away that the component lies on. Not provided outside page stacks. */
export const BACK: InjectionKey<() => void> = Symbol('back')

/** The button of the side menu, for pages that nothing lies below. */
export const MENU: InjectionKey<Component> = Symbol('menu')

/** The page that the component belongs to. */
export const PAGE: InjectionKey<OpenPage> = Symbol('page')

/** Whether the user has before him what the component belongs to: its page on top, its tab open. */
export const SEEN: InjectionKey<() => boolean> = Symbol('seen')

/** Names the step back for `guard`: two quick ones between pages of different stacks are no double tap. */
export const useBackName = (): string => `navigator${inject(PAGE, undefined)?.stack?.id ?? ''}.popPage()`

/** The page stacks of a screen. While one of them has pages, they cover the screen. */
export const STACKS: InjectionKey<PageStack[]> = Symbol('stacks')

/**
 * Keeps what is covered from taps, the keyboard and screen readers. A dialog over it keeps the first two away by
 * itself: to make a long list `inert` costs a slow phone time on every tap that opens one.
 */
export const outOfReach = (isCovered: boolean, hasDialog = false): object =>
  isCovered ? { inert: true, 'aria-hidden': true } : hasDialog ? { 'aria-hidden': true } : {}
