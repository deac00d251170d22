import { randomUUID } from 'node:crypto'
import { access, copyFile, link, rm, stat, writeFile } from 'node:fs/promises'
import { basename, dirname, extname, join, parse } from 'node:path'
import { Effect } from 'effect'
import { InvalidInputError } from '../errors'
import { exists, moveFile, removeQuietly, replaceOpen } from '../files'
import { tryIo } from '../tryIo'
import { inFolder } from '../whileAnswering'

/** Refuses to put a new file in the place of one that it is made from. */
export const keepSources = Effect.fnUntraced(function* (outputPath: string, sources: string[]) {
  const replaced = yield* identityOf(outputPath)
  if (replaced === null) return
  for (const source of new Set(sources)) {
    if ((yield* identityOf(source)) !== replaced) continue
    const message = `${source} can't be replaced by what is made from it. Choose another name or folder.`
    return yield* new InvalidInputError({ message, problem: 'REPLACES_SOURCE' })
  }
})

/** The same for all paths of a file. Some drives number no files, so that the number isn't enough. */
const identityOf = (path: string) =>
  inFolder(dirname(path), () =>
    stat(path, { bigint: true }).then(
      ({ dev, ino, size, mtimeNs }) => [dev, ino, size, mtimeNs].join(),
      () => null,
    ),
  )

/**
 * Lets `write` make a file under another name, in `folder`. It takes its final name only when all
 * went well; otherwise nothing is left behind, and a file that stood there stays. `putAway` gets that
 * file before the new one takes its place. `onThere` is called also when the work is cancelled at that moment.
 */
export const writeWhole = <A, E, R>(
  outputPath: string,
  write: (partialPath: string) => Effect.Effect<A, E, R>,
  putAway = async (_path: string) => {},
  onThere = () => {},
) =>
  withPartial(outputPath, dirname(outputPath), (partial) => {
    const replace = tryIo(async () => {
      if (await exists(outputPath)) await putAway(outputPath)
      await moveFile(partial, outputPath, replaceOpen)
      onThere()
    })
    return Effect.tap(write(partial), () => Effect.uninterruptible(replace))
  })

/** The same for a file that must replace none: answers the path that it got, and tells `onThere` of it. */
export const writeNew = <E, R>(
  wantedPath: string,
  write: (partialPath: string) => Effect.Effect<void, E, R>,
  folder: string,
  onThere = (_path: string) => {},
) =>
  withPartial(wantedPath, folder, (partial) =>
    Effect.andThen(
      write(partial),
      inFolder(dirname(wantedPath), async () => {
        const path = await moveToFreeName(partial, wantedPath)
        onThere(path)
        return path
      }),
    ),
  )

function withPartial<A, E, R>(
  outputPath: string,
  folder: string,
  use: (partialPath: string) => Effect.Effect<A, E, R>,
) {
  // FFmpeg chooses the format by the extension.
  const partial = join(folder, `.${randomUUID()}${extname(outputPath)}`)
  return use(partial).pipe(
    // Whatever else failed then, a folder that has gone meanwhile is the reason.
    Effect.tapError(() => inFolder(dirname(outputPath), () => access(dirname(outputPath)))),
    Effect.ensuring(removeQuietly(partial)),
  )
}

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code

/** Others may take names in the same folder meanwhile, so each name is tried until one is free. */
async function moveToFreeName(from: string, wanted: string) {
  for (let path = wanted; ; path = nextName(path)) {
    try {
      await moveToNew(from, path)
      return path
    } catch (error) {
      if (codeOf(error) !== 'EEXIST') throw error
    }
  }
}

/** "video_2.mp4" after "video_1.mp4", and "clip_2.mp4" after "clip.mp4". */
function nextName(path: string) {
  const { dir, name, ext } = parse(path)
  const [, stem = name, number = '1'] = /^(.*)_(\d+)$/.exec(name) ?? []
  return join(dir, `${stem}_${Number(number) + 1}${ext}`)
}

/** A link never replaces a file, as a new name would. The old name is left to be removed. */
async function moveToNew(from: string, to: string): Promise<void> {
  try {
    await link(from, to)
  } catch (error) {
    if (codeOf(error) === 'EEXIST') throw error
    if (codeOf(error) === 'EXDEV') return moveToOtherDisk(from, to)
    // Memory cards and some network drives have no links.
    await writeFile(to, '', { flag: 'wx' })
    await moveFile(from, to).catch(async (failure) => {
      await rm(to, { force: true })
      throw failure
    })
  }
}

async function moveToOtherDisk(from: string, to: string) {
  const near = join(dirname(to), basename(from))
  try {
    await copyFile(from, near)
    await moveToNew(near, to)
  } finally {
    await rm(near, { force: true })
  }
}
