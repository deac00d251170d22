import { createReadStream } from 'node:fs'
import { basename } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { extract } from 'tar-fs'
import bunzip2 from 'unbzip2-stream'

export interface UnpackJob {
  /** A .tar.bz2 whose files stand in one folder. */
  archive: string
  folder: string
  /** Of the wanted files. */
  names: string[]
}

/** Of a damaged archive, the files come out damaged or not at all. */
export const unpack = ({ archive, folder, names }: UnpackJob): Promise<void> =>
  pipeline(
    createReadStream(archive),
    bunzip2(),
    extract(folder, { strip: 1, ignore: (path) => !names.includes(basename(path)) }),
  ).catch((error) => console.error('[unpack]', error))
