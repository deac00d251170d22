import type { ProjectFile } from '../../../common/projects'
import { folderOf } from '../../kit/format'

/** The parts of a film and the videos of a batch are saved several at a time, so their times are jumbled. */
const isNumbered = ({ name }: ProjectFile) => /(^video_|-scene-)\d+\.\w+$/.test(name)

const byNumbers = new Intl.Collator('en', { numeric: true })

/** As other tools get files: what was made first comes first, and within a film or a batch the numbers count. */
export function inMadeOrder(files: ProjectFile[]): ProjectFile[] {
  const groupOf = (file: ProjectFile) => (isNumbered(file) ? folderOf(file.path) : file.path)
  const times = new Map<string, number>()
  for (const file of files) {
    const group = groupOf(file)
    times.set(group, Math.max(times.get(group) ?? 0, file.modified_at))
  }
  const madeAt = (file: ProjectFile) => times.get(groupOf(file)) ?? 0
  return files.toSorted(
    (one, other) => madeAt(one) - madeAt(other) || byNumbers.compare(one.path, other.path),
  )
}
