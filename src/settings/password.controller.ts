/*
 * Checks a password form, sends it, and signs the user out after a success. The checks run in
 * order and the first that fails shows its alert and ends the call, so nothing is sent before all
 * of them and mayLeaveOrders have passed.
 */
import { NO_WORDS, showAlert } from '@/app/alert'
import { isEmpty } from '@/app/helpers'
import { mayLeaveOrders, signOut } from '@/navigation/leave'
import { runAction } from '@/services/action'
import { wordsOf } from '@/services/http'

export interface PasswordForm {
  oldPassword: string
  newPassword: string
  checkPassword: string
}

/**
 * The lookaheads want a letter and a digit somewhere; the rest counts characters of any script.
 * '牛奶milk25' has exactly 8 and passes, 'abcdefgh' lacks a digit.
 */
const RULE = /^(?=.*[a-z])(?=.*\d).{8,16}$/i
/** Time to read that it has worked. */
const READING = 1500

const orNoWords = (reason: string) => (isEmpty(reason) ? NO_WORDS : reason)

/** Changes the password. The user then signs in with the new one. */
export async function modifyPassword(form: PasswordForm): Promise<void> {
  const { oldPassword, newPassword, checkPassword } = form
  if ([oldPassword, newPassword, checkPassword].some(isEmpty)) return showAlert('密码不能为空!')
  if (newPassword !== checkPassword) return showAlert('两次密码不一致!')
  if (!RULE.test(newPassword)) return showAlert('密码长度8-16位，必须包括数字和字母！')
  if (!(await mayLeaveOrders())) return
  const reply = await runAction({
    path: '/mobile/system/modifyPassword',
    about: form,
    body: { oldPassword, newPassword, checkPassword },
    mask: false,
    done: '修改成功!',
    refused: orNoWords,
    failed: (failure) => orNoWords(wordsOf(failure)),
  })
  // A refusal or failure gives no reply, so the user stays signed in.
  if (reply) setTimeout(() => void signOut(), READING)
}
