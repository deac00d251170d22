import { z } from 'zod'
import { listOf, text } from '../../common/checks'
import { freeName, nameKey, outputStem } from '../../common/fileNames'
import { EDITED_VIDEOS_DIR, isWithin, TITLE_CARD_DIR } from '../../common/projects'
import { invokeFsReaddir, joinHostPath } from '../client/ipcClient'
import { folderOf } from '../kit/format'
import { loadProjectSettings, saveProjectSettings } from './projectDraft'
import { storedName } from './storedFiles'

/** A name in a folder of the project, and the file from which everything with that name is made. */
const namedOutput = z.object({ name: storedName, source: text })
type NamedOutput = z.infer<typeof namedOutput>

interface NameOptions {
  /** Names that are about to be used. */
  taken?: readonly string[]
  /** Follows the name of the source, as in "clip-title-card". */
  ending?: string
  /** With its dot; none for a folder. */
  extension?: string
  /** What was made of the source before is to stay. */
  isNew?: boolean
}

export interface OutputNames {
  /** The name that the source had last, or else a free one: "clip", "clip (2)" and so on. */
  nameFor(source: string, options?: NameOptions): string
  /** Gives a name to its source for good; called before anything is written there. */
  keep(source: string, name: string): void
  /** Learns what was deleted: what is left of a source is then replaced, and not what the user has put away. */
  lookAgain(): Promise<void>
}

type NamedFolder = 'edited-videos' | 'title-card'

/** What is known of the folders whose names were loaded, by their paths. */
const loaded = new Map<string, ReadonlyMap<string, NamedOutput>>()

/**
 * The path of everything that was made in a folder of the open project, also if it was deleted since, and what
 * it was made from. The disk isn't asked: what another computer has saved there would count as known here, and
 * be replaced.
 */
export function outputsIn(projectDir: string, folder: NamedFolder) {
  const dir = joinHostPath(projectDir, folder)
  const outputs = [...(loaded.get(dir)?.values() ?? [])]
  return outputs.map(({ name, source }) => ({ path: joinHostPath(dir, name), source }))
}

/** Whether an output with this path, or one in this folder, takes the place of a file. */
export const isReplacedBy = (output: string, file: string): boolean =>
  isWithin(nameKey(output), nameKey(file))

/**
 * Of several that were made of one source, only the latest. The user has kept the others because they went their own
 * way before.
 */
export function latestOutputs(projectDir: string, paths: string[]): string[] {
  const made = [
    ...outputsIn(projectDir, EDITED_VIDEOS_DIR),
    ...outputsIn(projectDir, TITLE_CARD_DIR),
  ]
  const outputs = new Map(made.map((output) => [nameKey(output.path), output]))
  // Clips go by the folder that they share.
  const outputOf = (path: string) =>
    outputs.get(nameKey(path)) ?? outputs.get(nameKey(folderOf(path)))
  const listed = new Set(paths.map(outputOf))
  const latest = new Map(
    made.filter((output) => listed.has(output)).map((output) => [output.source, output]),
  )
  return paths.filter((path) => {
    const own = outputOf(path)
    return !own || latest.get(own.source) === own
  })
}

/**
 * Knows what the files and folders in a folder of the project were made from, so that none takes the
 * place of what was made from something else. `known` are names from before this was remembered.
 */
export async function loadOutputNames(
  projectDir: string,
  folder: NamedFolder,
  known: NamedOutput[] = [],
): Promise<OutputNames> {
  const draft = `${folder}-names` as const
  const dir = joinHostPath(projectDir, folder)
  const [stored, present] = await Promise.all([
    loadProjectSettings(projectDir, draft, listOf(namedOutput).catch([])),
    invokeFsReaddir(dir),
  ])
  let keysThere = new Set(present.map(nameKey))
  const owned = new Map(stored.map((output) => [nameKey(output.name), output]))
  const save = () => saveProjectSettings(projectDir, draft, [...owned.values()])

  for (const output of known) {
    const key = nameKey(output.name)
    if (keysThere.has(key) && !owned.has(key)) owned.set(key, output)
  }
  if (owned.size > stored.length) save()
  loaded.set(dir, owned)

  return {
    nameFor(source, { taken = [], ending = '', extension = '', isNew = false } = {}) {
      const takenKeys = new Set(taken.map(nameKey))
      const isTaken = (name: string) => takenKeys.has(nameKey(name))
      const own = [...owned.values()].filter(
        ({ name, source: from }) => from === source && name.endsWith(extension) && !isTaken(name),
      )
      const latest = own.findLast(({ name }) => keysThere.has(nameKey(name))) ?? own[0]
      if (latest && !isNew) return latest.name

      const isUsed = (name: string) => keysThere.has(nameKey(name)) || owned.has(nameKey(name))
      const stem = outputStem(source, dir, extension ? 1 : 2) + ending
      return freeName(stem, extension, (name) => isTaken(name) || isUsed(name))
    },
    keep(source, name) {
      const key = nameKey(name)
      owned.delete(key) // the latest comes last
      owned.set(key, { name, source })
      keysThere.add(key)
      save()
    },
    async lookAgain() {
      const names = await invokeFsReaddir(dir).catch(() => null)
      if (names) keysThere = new Set(names.map(nameKey))
    },
  }
}
