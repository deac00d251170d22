import type { EditorScene } from '../../../../common/editor'
import { type answers, hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { failure } from '../../../gallery/fakeTasks'
import { sampleFilm } from '../../../gallery/sampleData'

/** A project with a video in the editor. */
export const editorHost = {
  /** The editor's document as it is stored; null in a new project. */
  scene: null as string | null,
  /** How much of an export is made when nothing more is heard of it. */
  exportedPercent: 100,
}

/** As the document says, though all sample films are short. */
function lengthOf(path: string) {
  const { assets }: Partial<EditorScene> = JSON.parse(editorHost.scene ?? '{}')
  const known = assets?.find(({ filePath }) => filePath === path)?.durationSec ?? 3
  return hostState.files.has(path) ? known : 0
}

const cancelled = new Map<string, () => void>()

export const editorAnswers: typeof answers = {
  'draft:load': ({ name }) => (name === 'editor' ? editorHost.scene : null),
  'draft:save'({ name, text }) {
    if (name === 'editor') editorHost.scene = text
  },
  'editor:trash_other_media': () => undefined,
  'stt:knows_words': () => true,
  'voice:transcribe_segments': () => ({
    segments: [
      { text: 'chào cả nhà', startSec: 0, endSec: 0.9 },
      { text: 'hôm nay mình thử váy hoa', startSec: 1.2, endSec: 2.8 },
    ],
  }),
  'editor:note_imports': () => undefined,
  'editor:keep_media': ({ path }) => path,
  probe_media: ({ filePath }) => sampleFilm(filePath, lengthOf(filePath)),
  cancel_task({ taskId }) {
    cancelled.get(taskId)?.()
    return true
  },
  async editor_export({ taskId: task_id, input: { output_path, clips } }) {
    const ended = new Promise<never>((_, reject) => {
      cancelled.set(task_id, () => reject(failure('CancelledError')))
    })
    for (let percent = 0; percent <= editorHost.exportedPercent; percent += 5) {
      const told = { task_id, stage: 'encoding', clip_index: 0, clip_count: clips.length } as const
      sendHostEvent('editor:export_progress', { ...told, percent })
      await Promise.race([new Promise((resolve) => setTimeout(resolve, 150)), ended])
    }
    if (editorHost.exportedPercent < 100) await ended
    return { task_id, output_path, success: true, error: null }
  },
}
