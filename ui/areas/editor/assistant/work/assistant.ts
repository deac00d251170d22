import { createAtom, type ReadonlyAtom } from '@xstate/store-react'
import type { AssistedEditor } from './assistedEditor'
import { type AutoCaptions, makeAutoCaptions } from './autoCaptions'
import { type EditChat, makeEditChat } from './chat'
import { type CopyWriter, makeCopyWriter } from './copyWriter'

export interface Assistant {
  chat: EditChat
  copy: CopyWriter
  captions: AutoCaptions
  /** It works on something, or has an answer that the user hasn't seen. */
  isAwaited: ReadonlyAtom<boolean>
  stop(): void
}

/** Helps with the video of a project, whatever the user looks at meanwhile. */
export function makeAssistant(editor: AssistedEditor): Assistant {
  const chat = makeEditChat(editor)
  const copy = makeCopyWriter(editor)
  const captions = makeAutoCaptions(editor)
  return {
    ...{ chat, copy, captions },
    isAwaited: createAtom(
      () =>
        chat.phase.get() !== 'idle' ||
        chat.hasNews.get() ||
        copy.isWriting.get() ||
        captions.run.get().kind === 'running',
    ),
    stop() {
      for (const work of [chat, copy, captions]) work.cancel()
    },
  }
}
