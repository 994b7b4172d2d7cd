import { ability, phone } from './phone'

// What a phone's shell can do with files, whether or not a screen asks for it yet.

declare module './phone' {
  interface Phone {
    /** The folder in which the app may keep files, with its final "/": shared storage on Android, else a temporary one. */
    filesFolder: string
    /** Answers the new folder's path; rejects with the code "PATH_EXISTS_ERR" when it is there already. */
    createFolder(parent: string, name: string): Promise<string>
    /** Answers the file's address on the phone. */
    download(address: string, path: string): Promise<string>
    /** Rejects when there is none. */
    findFile(folder: string, name: string): Promise<void>
    removeFile(folder: string, name: string): Promise<void>
  }
}

/** The app's own folder of that name; empty in a browser, which has none. */
export const appFolder = (name: string): string => {
  const { filesFolder } = phone()
  return filesFolder ? `${filesFolder}${name}/` : ''
}

const createNewDir = async (parent: string, name: string): Promise<string> => ability('createFolder')(parent, name)

/** Makes sure that every folder of the path is there, and answers the last one. */
export async function checkAndCreateDir(parent: string, path: string): Promise<string> {
  let folder = parent
  for (const name of path.split('/').filter(Boolean)) {
    const next = `${folder.replace(/\/$/, '')}/${name}`
    folder = await createNewDir(folder, name).catch((error: { code?: string }) => {
      if (error.code === 'PATH_EXISTS_ERR') return next
      throw error
    })
  }
  return folder
}

/** Downloads into a folder, and answers the file's address there. */
export const downloadFile = async (address: string, folder: string, name: string): Promise<string> =>
  ability('download')(encodeURI(address), encodeURI(`${folder}/${name}`))

export const checkFile = async (folder: string, name: string): Promise<void> => ability('findFile')(folder, name)
export const removeFile = async (folder: string, name: string): Promise<void> => ability('removeFile')(folder, name)
