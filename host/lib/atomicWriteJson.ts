import { dirname } from 'node:path'
import { enqueueWrite, writeFileAtomic } from './atomicFile'
import { makeFolder } from './files'

/** Makes the folder of the file as well. */
export const atomicWriteJson = (file: string, value: unknown) =>
  enqueueWrite(file, JSON.stringify(value), async (latest) => {
    await makeFolder(dirname(file))
    await writeFileAtomic(file, latest)
  })
