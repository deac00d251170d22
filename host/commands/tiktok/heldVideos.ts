import { join } from 'node:path'
import { listOf, recordOf, text } from '../../../common/checks'
import { keptRecord } from '../../lib/keptRecord'

/** By project, the ids of videos that wait to be posted and for a new file before that. */
export function heldVideos(appDataDir: string) {
  const file = keptRecord<Record<string, string[]>>(
    join(appDataDir, 'tiktok-held-videos.json'),
    recordOf(listOf(text)),
    {},
  )
  return {
    read: async (projectId: string) => (await file.read())[projectId] ?? [],
    wasDamaged: file.wasDamaged,
    save: (projectId: string, ids: string[]) =>
      file.change(({ [projectId]: _, ...others }) =>
        ids.length > 0 ? { ...others, [projectId]: ids } : others,
      ),
    /** Leaves what else is kept for their projects. */
    note: (videos: { projectId: string; id: string }[], isHeld: boolean) =>
      file.change((all) => {
        const next = { ...all }
        for (const { projectId, id } of videos) {
          const others = (next[projectId] ?? []).filter((other) => other !== id)
          next[projectId] = isHeld ? [...others, id] : others
        }
        return next
      }),
  }
}
