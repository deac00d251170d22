import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { Effect } from 'effect'
import { atFile } from '../../lib/whileAnswering'

/** Tells the online service whether it has this file already. */
export const driveSourceKey = (filePath: string) =>
  Effect.map(
    atFile(filePath, () => stat(filePath)),
    ({ size, mtimeMs }) => `${basename(filePath)}:${size}:${Math.floor(mtimeMs)}`,
  )
