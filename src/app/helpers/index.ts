export * from './dates'
export * from './empty'
export * from './numbers'
export * from './text'
