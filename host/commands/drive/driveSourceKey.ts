import { stat } from 'node:fs/promises'
import { basename } from 'node:path'
import { Effect } from 'effect'
import { makeSourceKey } from '../../../common/files'
import { atFile } from '../../lib/whileAnswering'

/** Tells the online service whether it has this file already. */
export const driveSourceKey = (filePath: string) =>
  Effect.map(
    atFile(filePath, () => stat(filePath)),
    ({ size, mtimeMs }) => makeSourceKey({ name: basename(filePath), size, mtime: mtimeMs }),
  )
