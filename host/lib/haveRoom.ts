import { statfs } from 'node:fs/promises'
import { Effect } from 'effect'
import { FfmpegError } from './errors'
import { tryIo } from './tryIo'

/** Tells the user at once, and leaves the last room on the disk to their own files. */
export const haveRoom = (folder: string, bytes: number) =>
  tryIo(() => statfs(folder)).pipe(
    Effect.filterOrFail(
      ({ bavail, bsize }) => bavail * bsize > bytes,
      () => new FfmpegError({ message: 'There is no room for a copy', problem: 'DISK_FULL' }),
    ),
  )
