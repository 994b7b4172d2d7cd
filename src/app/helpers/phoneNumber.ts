import { showAlert } from '@/app/alert'
import { isPhoneNumber } from './text'

// Not among the helpers of index.ts: the alerts are built on those.

/** Tells the user when the text is not a mobile number. */
export function phoneNumber(text: string): void {
  if (isPhoneNumber(text)) showAlert('电话号码格式错误，请输入正确的11位手机号码!')
}
