import { showAlert } from '@/app/alert'
import { keepOwnFiles } from '@/platform/ownFiles'
import { downAllData, unlessSilence } from './downloads'
import { queryUserData } from './store'

/** Prepares the offline line: opens the store as the user's own and brings its data up to date. */
export async function startOffline(): Promise<void> {
  void keepOwnFiles()
  try {
    await queryUserData()
  } catch (failure) {
    return showAlert((failure as Error).message)
  }
  await downAllData(unlessSilence)
}
