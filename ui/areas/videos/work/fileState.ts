import { invokeFsStat } from '../../../client/ipcClient'

export const GONE = 'gone'

/** Changes with what is in the file. */
export const fileStateOf = (path: string): Promise<string> =>
  invokeFsStat(path).then(
    ({ size, mtime }) => `${size} ${mtime}`,
    () => GONE,
  )
