/*
 * Finds the clips that an earlier split of the same video left in the folder and hands them to
 * `trash`. It goes by names alone, so the pattern has to be narrow enough to spare the user's own
 * files. A failure is swallowed, as the new clips are already there.
 */
import { readdir } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { Effect } from 'effect'
import { nameKey, outputStem } from '../../../common/fileNames'
import { VIDEO_EXTENSIONS } from '../../../common/media'
import type { SceneClip, SceneSplitInput } from '../../../common/scenes'
import { orFallback, tryIo } from '../../lib/tryIo'
import { inFolder } from '../../lib/whileAnswering'

/** Moves the clips of an earlier split of the same video to the trash, unless there are new ones. */
export const removeStaleSceneClips = Effect.fnUntraced(
  function* (
    { input_path, output_dir, keep = [] }: SceneSplitInput,
    clips: SceneClip[],
    trash: (path: string) => Promise<void>,
  ) {
    const staying = [...clips.map(({ path }) => path), ...keep]
    // Only the file names count, and both sides pass through `nameKey`, so that another way of
    // writing a name doesn't make a new clip look stale.
    const keys = staying.map((path) => nameKey(basename(path)))
    // Earlier versions have shortened no name for Windows.
    const stems = [outputStem(input_path, output_dir), outputStem(input_path)]
    const starts = stems.map((stem) => nameKey(`${stem}-scene-`))
    const isStale = (name: string) => {
      const key = nameKey(name)
      // After the stem only digits and an extension may follow: "003.mov" passes, "final.mp4"
      // doesn't.
      const isClip = starts.some(
        (start) => key.startsWith(start) && /^\d+\.\w+$/.test(key.slice(start.length)),
      )
      return isClip && VIDEO_EXTENSIONS.includes(extname(key)) && !keys.includes(key)
    }
    const names = yield* inFolder(output_dir, () => readdir(output_dir))
    // Each move has its own fallback, so one file that can't be moved doesn't keep the others.
    const moves = names
      .filter(isStale)
      .map((name) =>
        tryIo(() => trash(join(output_dir, name))).pipe(orFallback('trash', undefined)),
      )
    yield* Effect.all(moves, { concurrency: 'unbounded' })
  },
  orFallback('scene_split', undefined),
)
