import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { dirname } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { inFolder } from '../whileAnswering'

/** What photos tell of themselves comes before their pixels, but may come after a small picture of them. */
const HEAD_BYTES = 2 ** 18

/** How a file begins, with a letter for each byte. */
export const headOf = (path: string) =>
  inFolder(dirname(path), async () => {
    if (!(await stat(path)).isFile()) return '' // a pipe may never end
    const head = await buffer(createReadStream(path, { end: HEAD_BYTES - 1 }))
    return head.toString('latin1')
  })

/** As newer phones store their photos. */
export const isHeic = (head: string) => /^.{4}ftyp(he|mif|msf)/s.test(head)

export const isTiff = (head: string) => /^(II\*\0|MM\0\*)/.test(head)

const isUsual = (head: string) => /^(\xff\xd8\xff|\x89PNG)/.test(head)
const isAvif = (head: string) => /^.{4}ftypavi/s.test(head)
const isDrawing = (head: string) => /<svg[\s>]/.test(head)

/** FFmpeg knows a photo as well, but not every version all of these, and none under a name such as "50%d.png". */
export const isPhoto = (head: string) =>
  [isUsual, isTiff, isHeic, isAvif, isDrawing].some((isKind) => isKind(head))

/**
 * Whether FFmpeg shows a photo as browsers do. It leaves out what the colours of a photo mean, and how a PNG was held.
 */
export const isPlainPhoto = (head: string) => isUsual(head) && !SPECIAL.test(head)

/** Most profiles only say that the colours are the usual ones. */
const SPECIAL = /eXIf|cICP|(ICC_PROFILE|iCCP)(?!.{0,1000}s\0?R\0?G\0?B)/s
