/*
 * Turns the speech of a clip into caption clips. `create` picks the clip, has the part of its file
 * that is in use transcribed, and adds the captions in one edit, while `run` tells how far it is.
 * One run goes at a time, and `cancel` ends it without an outcome.
 */
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { TransitionKind } from '../../../../../common/editor/animations'
import { fileProblemIn } from '../../../../../common/errors'
import type { FileProblem } from '../../../../../common/media'
import { describeError, inBackground, logError, reportError } from '../../../../client/logging'
import { extensionOf } from '../../../../kit/format'
import { askAgainForWords } from '../../../../media/knowsWords'
import { modelProblem } from '../../../../media/modelProblems'
import {
  type EditorDocument,
  findAsset,
  findClip,
  isTimedAsset,
  primaryClip,
} from '../../document/editorDocument'
import { addCaptionClips } from '../hearing/addCaptionClips'
import { hearSpeech } from '../hearing/hearSpeech'
import type { AssistedEditor } from './assistedEditor'

export type CaptionRun =
  | { kind: 'idle' | 'running' }
  /** Unclear: somebody speaks, but no word was understood. */
  | { kind: 'done'; count: number; isUnclear: boolean | undefined }
  | { kind: 'error'; problem: FileProblem | undefined; help: string | undefined }

export interface AutoCaptions {
  run: ReadonlyAtom<CaptionRun>
  /** Each word lights up while it is said. */
  karaoke: Atom<boolean>
  /** How a line enters. */
  anim: Atom<TransitionKind | null>
  /** For the selected clip, or for the one that was selected when the user asked for it. */
  create(clipId?: string): Promise<void>
  cancel(): void
}

/** The selected clip, or the named one, if its file can speak. */
export function clipToCaption(document: EditorDocument, clipId?: string) {
  const clip = clipId ? findClip(document, clipId) : primaryClip(document)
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
    async create(clipId) {
      const target = clipToCaption(document.get(), clipId)
      if (!target || run.get().kind === 'running') return
      const { clip, filePath } = target
      // Read at the start: changing the look meanwhile counts for the next run.
      const look = { karaoke: karaoke.get(), anim: anim.get() }
      run.set({ kind: 'running' })
      running = new AbortController()
      // Kept apart from `running`, which a later run replaces. A cancelled run thus still sees its
      // own aborted signal.
      const { signal } = running
      try {
        const part = { startSec: clip.inSec, endSec: clip.outSec }
        const { segments, isUnclear } = await hearSpeech(filePath, part, signal)
        // Speech may still arrive after a cancel; this keeps it out of the document.
        signal.throwIfAborted()
        // Read after the wait, so edits made meanwhile are kept. Nothing is awaited up to `edit`,
        // so `next` can't be out of date. 12 clips before and 15 after give a count of 3.
        const before = document.get()
        const next = addCaptionClips(before, { clipId: clip.id, segments, ...look })
        edit(() => next)
        run.set({ kind: 'done', count: next.clips.length - before.clips.length, isUnclear })
      } catch (error) {
        // `cancel` has already set `idle`. Returning here also skips `onOutcome`, so a cancelled
        // run makes no news.
        if (signal.aborted) return
        logError(`[auto-caption] ${filePath}: ${describeError(error)}`)
        reportError('editor_auto_caption_failed', error, { input_ext: `.${extensionOf(filePath)}` })
        inBackground(askAgainForWords())
        run.set({ kind: 'error', problem: fileProblemIn(error), help: modelProblem(error)?.help })
      }
      // Reached after success and failure alike.
      onOutcome()
    },
    cancel() {
      // Without a run the abort has no effect, but a finished or failed state is still cleared.
      running.abort()
      run.set({ kind: 'idle' })
    },
  }
}
