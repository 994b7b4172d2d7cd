import { ability } from './phone'

declare module './phone' {
  interface Phone {
    /** Fetches the app's newest screens. The shell takes them over https alone and rejects what its maker has not signed. */
    fetchContent(): Promise<void>
    /** Puts the fetched screens in the place of the present ones; rejects when the signature no longer fits. */
    installContent(): Promise<void>
  }
}

export const fetchContent = async (): Promise<void> => ability('fetchContent')()
export const installContent = async (): Promise<void> => ability('installContent')()
