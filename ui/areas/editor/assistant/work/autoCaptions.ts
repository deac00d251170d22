import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { TransitionKind } from '../../../../../common/editor/animations'
import { fileProblemIn } from '../../../../../common/errors'
import type { FileProblem } from '../../../../../common/media'
import { describeError, logError, reportError } from '../../../../client/logging'
import { extensionOf } from '../../../../kit/format'
import {
  type EditorDocument,
  findAsset,
  isTimedAsset,
  primaryClip,
} from '../../document/editorDocument'
import { addCaptionClips } from '../hearing/addCaptionClips'
import { hearSpeech } from '../hearing/hearSpeech'
import type { AssistedEditor } from './assistedEditor'

export type CaptionRun =
  | { kind: 'idle' | 'running' }
  | { kind: 'done'; count: number }
  | { kind: 'error'; problem: FileProblem | undefined }

export interface AutoCaptions {
  run: ReadonlyAtom<CaptionRun>
  /** Each word lights up while it is said. */
  karaoke: Atom<boolean>
  /** How a line enters. */
  anim: Atom<TransitionKind | null>
  create(): Promise<void>
  cancel(): void
}

/** The selected clip, if its file can speak. */
export function clipToCaption(document: EditorDocument) {
  const clip = primaryClip(document)
  const asset = clip && findAsset(document, clip.assetId)
  return clip && isTimedAsset(asset) && asset.filePath ? { clip, filePath: asset.filePath } : null
}

/** Writes subtitles for what is said in the selected clip. */
export function makeAutoCaptions({ document, edit, onOutcome }: AssistedEditor): AutoCaptions {
  const run = createAtom<CaptionRun>({ kind: 'idle' })
  const karaoke = createAtom(true)
  const anim = createAtom<TransitionKind | null>('pop')
  let running = new AbortController()
  return {
    run,
    karaoke,
    anim,
    async create() {
      const target = clipToCaption(document.get())
      if (!target || run.get().kind === 'running') return
      const { clip, filePath } = target
      const look = { karaoke: karaoke.get(), anim: anim.get() }
      run.set({ kind: 'running' })
      running = new AbortController()
      const { signal } = running
      try {
        const part = { startSec: clip.inSec, endSec: clip.outSec }
        const segments = await hearSpeech(filePath, part, signal)
        signal.throwIfAborted()
        const before = document.get()
        const next = addCaptionClips(before, { clipId: clip.id, segments, ...look })
        edit(() => next)
        run.set({ kind: 'done', count: next.clips.length - before.clips.length })
      } catch (error) {
        if (signal.aborted) return
        logError(`[auto-caption] ${filePath}: ${describeError(error)}`)
        reportError('editor_auto_caption_failed', error, { input_ext: `.${extensionOf(filePath)}` })
        run.set({ kind: 'error', problem: fileProblemIn(error) })
      }
      onOutcome()
    },
    cancel() {
      running.abort()
      run.set({ kind: 'idle' })
    },
  }
}
