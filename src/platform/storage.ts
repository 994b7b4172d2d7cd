import { dbClear } from './storedItems'

/**
 * Every text the app keeps in the browser's key-value storage, by its key.
 * `keep`: survives the sign-in of another user.
 */
const KEYS = {
  APP_IP: { keep: true },
  APP_IP_LIST: { keep: true },
  APP_IP_LIST_RESET: { keep: true },
  Quor_PUBLIC_URL: {},
  Quor_User_json_string: {},
  Quor_User_name: {},
  Quor_User_postnId: {},
  Quor_user_offline: {},
  /** 'Y' after signing out: the phone still knows its user, and the way back leads to none of his pages. */
  Quor_signed_out: {},
  /** 'Y' when the server may take the phone for another user, or for his other position. */
  Quor_session_in_doubt: {},
  unify_login: {},
  isTouch: {},
  isGesture: {},
  theme: {},
  registrationID: {},
  Quor_workspace_json_string: {},
  Quor_SearchHistory_json_string: {},
  Quor_SearchFavotires_json_string: {},
  Quor_LastSelectArea_json_string: {},
  Quor_StaticValue_json_string: {},
  Quor_AddressValue_json_string: {},
  Quor_SOS_json_string: {},
  Quor_CG_json_string: {},
  /** Changed lists that have not arrived yet. */
  Quor_due_lists_json_string: {},
  Quor_Last_downloadData_date: {},
  Quor_Last_downloadData_time: {},
  Quor_DirectOrderCw_json_string: {},
  Quor_DirectOrderXx_json_string: {},
  PXA_ERROR_LOG_TEMP: {},
  Quor_Console_Log: {},
  /** The shopping cart, and the products that the user has marked. */
  PXA_SHOP_CART_LIST: {},
  Quor_product_json_string: {},
} satisfies Record<string, { keep?: true }>

export type StorageKey = keyof typeof KEYS | `PXA_RPT_${string}`

/** The stored text, or the empty text where nothing is stored or storage is switched off. */
export function getItem(key: StorageKey): string {
  try {
    return localStorage.getItem(key) ?? ''
  } catch {
    return ''
  }
}

/** False when the text could not be stored, mostly because the storage is full. */
export function setItem(key: StorageKey, value: string): boolean {
  try {
    localStorage.setItem(key, value)
    return true
  } catch {
    return false
  }
}

export function removeItem(key: StorageKey): void {
  try {
    localStorage.removeItem(key)
  } catch {
    // Storage is switched off: there is nothing to remove.
  }
}

/** What the storage holds, in bytes; 0 where it is switched off. */
export function storedBytes(): number {
  try {
    return new Blob([JSON.stringify(localStorage)]).size
  } catch {
    return 0
  }
}

/** Removes all that belongs to a user; the choice of server stays. Large texts are gone once it answers, the others at once. */
export function clearUserItems(): Promise<void> {
  const kept = (Object.keys(KEYS) as (keyof typeof KEYS)[])
    .filter((key) => 'keep' in KEYS[key])
    .map((key) => [key, getItem(key)] as const)
  const cleared = clearItems()
  for (const [key, value] of kept) if (value) setItem(key, value)
  return cleared
}

export function clearItems(): Promise<void> {
  try {
    localStorage.clear()
  } catch {
    // As above.
  }
  return dbClear()
}

/** The stored JSON value. A text that can't be read is removed, so that it does no harm twice. */
export function readJson<T>(key: StorageKey, isValid: (value: unknown) => boolean): T | undefined {
  const text = getItem(key)
  if (!text.trim()) return undefined
  try {
    const value: unknown = JSON.parse(text)
    if (isValid(value)) return value as T
  } catch {
    // Falls through to the removal.
  }
  removeItem(key)
  return undefined
}
