import { dirname } from 'node:path'
import { enqueueWrite } from './atomicFile'
import { makeFolder } from './files'

/** Makes the folder of the file as well. */
export const atomicWriteJson = (file: string, value: unknown) =>
  enqueueWrite(file, JSON.stringify(value), () => makeFolder(dirname(file)))
