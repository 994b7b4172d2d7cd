/** A form body as the sign-in of the server reads it: a blank travels as %20. */
export const formBody = (fields: Record<string, string>): string =>
  Object.entries(fields)
    .map((pair) => pair.map(encodeURIComponent).join('='))
    .join('&')

export const FORM_HEADER = { 'Content-Type': 'application/x-www-form-urlencoded' }
export const LOGIN_PATH = '/mobile/user/login'
