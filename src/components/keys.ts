import type { Component, InjectionKey } from 'vue'
import type { StackedPage } from '@/app/stack'

/** Takes the page away that the component lies on. Not provided outside page stacks. */
export const BACK: InjectionKey<() => void> = Symbol('back')

/** The button of the side menu, for pages that nothing lies below. */
export const MENU: InjectionKey<Component> = Symbol('menu')

/** The stacked page that the component belongs to. */
export const STACKED: InjectionKey<StackedPage> = Symbol('stacked page')
