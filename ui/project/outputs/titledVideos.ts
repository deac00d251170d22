import { nameKey } from '../../../common/fileNames'
import { EDITED_VIDEOS_DIR, type ProjectFile, TITLE_CARD_DIR } from '../../../common/projects'
import { folderOf } from '../../kit/format'
import { outputsIn } from '../outputNames'

/** A video with a title. */
export interface TitledVideo {
  path: string
  /** Missing once it was deleted. */
  file?: ProjectFile
}

/**
 * Tells which videos with titles were made from a video of the project, also by way of its clips. What was made
 * before a file is from another one that had its name.
 */
export function findTitled(projectDir: string, listed: ProjectFile[]) {
  const files = new Map(listed.map((file) => [nameKey(file.path), file]))
  const fileAt = (path: string) => files.get(nameKey(path))
  const titled = outputsIn(projectDir, TITLE_CARD_DIR)
  const made = [...titled, ...outputsIn(projectDir, EDITED_VIDEOS_DIR)]
  const sources = new Map(made.map(({ path, source }) => [nameKey(path), source]))
  // Clips go by the folder that they share.
  const sourceOf = (path: string) =>
    sources.get(nameKey(path)) ?? sources.get(nameKey(folderOf(path)))

  const found = new Map<string, (TitledVideo & { madeAt: number })[]>()
  for (const { path } of titled) {
    const file = fileAt(path)
    const passed = new Set<string>()
    let madeAt = file?.modified_at ?? Infinity
    for (let source = sourceOf(path); source && !passed.has(source); source = sourceOf(source)) {
      passed.add(source)
      const key = nameKey(source)
      found.set(key, [...(found.get(key) ?? []), { path, file, madeAt }])
      madeAt = Math.min(madeAt, fileAt(source)?.modified_at ?? Infinity)
    }
  }
  return ({ path, modified_at }: ProjectFile): TitledVideo[] =>
    found.get(nameKey(path))?.filter(({ madeAt }) => madeAt >= modified_at) ?? []
}
