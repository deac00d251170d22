import { createHash, randomUUID } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { copyFile, link, mkdir, readdir, rename, rm, stat, statfs, utimes } from 'node:fs/promises'
import { extname, join, parse } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Cache, Context, Effect, Layer, Semaphore } from 'effect'
import { removeIfPossible, removeQuietly } from '../lib/files'
import { log } from '../lib/log'

const MOST_BYTES = 10 * 2 ** 30

/** On a nearly full disk, the user's own files come first. */
const LARGEST_PART_OF_FREE = 1 / 4

/** A link takes no room and no time; on another disk it has to be a copy. */
const putAt = (from: string, to: string) => link(from, to).catch(() => copyFile(from, to))

/** After a power cut, a file may be as long as before and yet hold nothing in places. */
async function digestOf(path: string) {
  const hash = createHash('sha256')
  await pipeline(createReadStream(path), hash)
  return hash.digest('base64url').slice(0, 16)
}

const makeEncodedClips = (folder: string, mostBytes: number) =>
  Effect.gen(function* () {
    /** One clip may be wanted in several places at once; who comes second takes what the first made. */
    const turns = yield* Cache.make({ capacity: 1000, lookup: (_: string) => Semaphore.make(1) })

    const quietly = (what: string, work: () => Promise<void>) =>
      Effect.promise(() => work().catch((error) => log.warn(`[clips] ${what}`, error)))

    /** What is kept under a name; the rest of the file's name tells how long it lasts, and its digest. */
    const findKept = async (name: string) => {
      const files = await readdir(folder).catch(() => [])
      return files.filter((file) => file.startsWith(name))
    }

    const keep = (output: string, name: string, secs: number) =>
      quietly('not kept', async () => {
        await mkdir(folder, { recursive: true })
        const partial = join(folder, `.${randomUUID()}`)
        await putAt(output, partial)
        // What is there was too short, or damaged.
        for (const file of await findKept(name)) await rm(join(folder, file))
        const kept = `${name}${secs} ${await digestOf(partial)}${extname(output)}`
        await rename(partial, join(folder, kept))
      })

    /** Answers how long the clip lasts that it puts there. */
    const take = (name: string, leastSecs: number, output: string) =>
      Effect.tryPromise(async () => {
        const [file = ''] = await findKept(name)
        const [length, digest] = parse(file).name.slice(name.length).split(' ')
        const secs = Number(length)
        if (secs < leastSecs) throw new Error('The kept clip is too short')
        const kept = join(folder, file)
        if (digest !== (await digestOf(kept))) throw new Error('The kept clip is damaged')
        const { mtime } = await stat(kept)
        await putAt(kept, output)
        await utimes(kept, new Date(), mtime)
        return secs
      })

    return {
      /**
       * Puts a clip at `output` that was made before from the same `recipe` and is as long at least.
       * If there is none, or it doesn't pass the `check` of its length, it is made there, and kept for
       * the next time, unless the recipe has changed meanwhile: the source may have been replaced
       * before it was read.
       */
      makeOnce: Effect.fnUntraced(function* <A, E, R, E2, R2, E3>(
        recipe: Effect.Effect<unknown, E3>,
        secs: number,
        output: string,
        make: Effect.Effect<void, E, R>,
        check: (secs: number) => Effect.Effect<A, E2, R2>,
      ) {
        const findName = Effect.map(recipe, (recipe) =>
          createHash('sha256').update(JSON.stringify(recipe)).digest('hex').concat(' '),
        )
        const name = yield* findName
        const reuse = take(name, secs, output).pipe(
          Effect.andThen(check),
          Effect.map((result) => ({ result, wasKept: true })),
        )
        const encode = removeQuietly(output).pipe(
          Effect.andThen(make),
          Effect.andThen(check(secs)),
          Effect.tap(() =>
            findName.pipe(
              Effect.filterOrFail((latest) => latest === name),
              Effect.andThen(keep(output, name, secs)),
              Effect.ignore,
            ),
          ),
          Effect.map((result) => ({ result, wasKept: false })),
        )
        const turn = yield* Cache.get(turns, name)
        return yield* turn.withPermit(Effect.catch(reuse, () => encode))
      }),

      /** Removes what was not used for the longest time, as far as it is too much. */
      trim: quietly('not trimmed', async () => {
        const names = await readdir(folder).catch(() => [])
        if (names.length === 0) return
        const clips = await Promise.all(
          names.map(async (name) => {
            const path = join(folder, name)
            const { size, atimeMs } = await stat(path)
            return { path, size, atimeMs }
          }),
        )
        clips.sort((one, other) => other.atimeMs - one.atimeMs)
        const { bavail, bsize } = await statfs(folder)
        const used = clips.reduce((sum, { size }) => sum + size, 0)
        let left = Math.min(mostBytes, (bavail * bsize + used) * LARGEST_PART_OF_FREE)
        for (const { path, size } of clips) {
          left -= size
          if (left < 0) await removeIfPossible(path) // one that is being read stays on Windows
        }
      }),
    }
  })

/**
 * Clips that were encoded for joining, and copies of films to watch, for the next time that a batch or a
 * project has the same footage.
 */
export class EncodedClips extends Context.Service<
  EncodedClips,
  Effect.Success<ReturnType<typeof makeEncodedClips>>
>()('desktop/EncodedClips') {
  static layer = (appDataDir: string, mostBytes = MOST_BYTES) =>
    Layer.effect(EncodedClips, makeEncodedClips(join(appDataDir, 'clips'), mostBytes))
}
