import { indexedStore } from './indexedStore'

/**
 * Protected store for passwords. The values are encrypted with a key that the browser holds and
 * never hands out. Without a secure context there is no such key: nothing is remembered then.
 */
type CredentialName = 'Quor_user_password' | 'Quor_last_user_password' | 'Quor_last_user_password_verifier'

interface Sealed {
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const ROUNDS = 100_000
const store = indexedStore('credentials')

const credentialsAvailable = (): boolean => Boolean(globalThis.crypto?.subtle && globalThis.indexedDB)

export async function getCredential(name: CredentialName): Promise<string> {
  if (!credentialsAvailable()) return ''
  try {
    const sealed = await store.get<Sealed>(name)
    if (!sealed) return ''
    const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, await sealingKey(), sealed.data)
    return new TextDecoder().decode(plain)
  } catch {
    return ''
  }
}

/** False when the value could not be kept; the caller goes on without a remembered value. */
export async function setCredential(name: CredentialName, value: string): Promise<boolean> {
  if (!value) return removeCredential(name)
  if (!credentialsAvailable()) return false
  try {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await sealingKey(), new TextEncoder().encode(value))
    await store.put(name, { iv, data } satisfies Sealed)
    return true
  } catch {
    // An older value must not stand in for the one that could not be kept.
    await removeCredential(name)
    return false
  }
}

export async function removeCredential(name: CredentialName): Promise<boolean> {
  if (!credentialsAvailable()) return false
  try {
    await store.delete(name)
    return true
  } catch {
    return false
  }
}

export async function clearCredentials(): Promise<void> {
  const names: CredentialName[] = ['Quor_user_password', 'Quor_last_user_password', 'Quor_last_user_password_verifier']
  await Promise.all(names.map(removeCredential))
}

/** Salt and one-way hash of a password, from which the password can't be read back. */
export async function makeVerifier(password: string): Promise<string> {
  if (!credentialsAvailable()) return ''
  const salt = toHex(crypto.getRandomValues(new Uint8Array(16)))
  return `${salt}:${await hash(password, salt)}`
}

export async function matchesVerifier(password: string, verifier: string): Promise<boolean> {
  const [salt, expected] = verifier.split(':')
  return Boolean(salt && expected) && (await hash(password, salt!)) === expected
}

async function hash(password: string, salt: string): Promise<string> {
  const text = new TextEncoder()
  const key = await crypto.subtle.importKey('raw', text.encode(password), 'PBKDF2', false, ['deriveBits'])
  const how = { name: 'PBKDF2', hash: 'SHA-256', iterations: ROUNDS, salt: text.encode(salt) }
  return toHex(new Uint8Array(await crypto.subtle.deriveBits(how, key, 256)))
}

const toHex = (bytes: Uint8Array) => Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

async function sealingKey(): Promise<CryptoKey> {
  const stored = await store.get<CryptoKey>('key')
  if (stored) return stored
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  // `add` keeps the key of a page that was quicker.
  await store.add('key', key).catch(() => undefined)
  return (await store.get<CryptoKey>('key')) ?? key
}
