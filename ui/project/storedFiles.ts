import { text } from '../../common/checks'
import { isSingleName } from '../../common/fileNames'
import { hostPlatform, joinHostPath } from '../client/ipcClient'
import { baseName } from '../kit/format'

// A project may come from somebody else. Tools replace, delete and send what they have made in it, so a name
// or a path that is stored there must not lead them to other files of the user.

const isUsable = (name: string) => isSingleName(name, hostPlatform() === 'win32')

/** The name of what the application has made in a folder of the project. */
export const storedName = text.refine(isUsable)

/** Where such a file is now, for the project may have been elsewhere. Undefined for what can be none. */
export function storedFile(folder: string, path: string): string | undefined {
  const name = baseName(path)
  return isUsable(name) ? joinHostPath(folder, name) : undefined
}
