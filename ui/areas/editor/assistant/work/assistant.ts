/*
 * Puts chat, copy writer and captions to work on one project's video, with a shared editor and a
 * shared sign of news.
 */
import { type Atom, createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { AssistedEditor } from './assistedEditor'
import { type AutoCaptions, makeAutoCaptions } from './autoCaptions'
import { type EditChat, makeEditChat } from './chat'
import { type CopyWriter, makeCopyWriter } from './copyWriter'

export interface Assistant {
  chat: EditChat
  copy: CopyWriter
  captions: AutoCaptions
  /** The user hasn't seen yet what became of something. */
  hasNews: Atom<boolean>
  /**
   * Finished and failed caption runs count as rest; only `running` counts as work.
   */
  isWorking: ReadonlyAtom<boolean>
  stop(): void
}

/** Helps with the video of a project, whatever the user looks at meanwhile. */
export function makeAssistant(own: Omit<AssistedEditor, 'onOutcome'>): Assistant {
  const hasNews = createAtom(false)
  // Whichever of the three comes to an outcome raises the same flag.
  const editor = { ...own, onOutcome: () => hasNews.set(true) }
  const chat = makeEditChat(editor)
  const copy = makeCopyWriter(editor)
  const captions = makeAutoCaptions(editor)
  return {
    chat,
    copy,
    captions,
    hasNews,
    isWorking: createAtom(
      () =>
        chat.phase.get() !== 'idle' ||
        copy.isWriting.get() ||
        captions.run.get().kind === 'running',
    ),
    // Cancels all three, even those at rest, so their `cancel` must bear being called idle.
    stop() {
      for (const work of [chat, copy, captions]) work.cancel()
    },
  }
}
