/*
 * Gives components the clips at the playhead, either those seen or those heard. The document is
 * read through an atom and the time through the clock, and both lead to the same search for a
 * frame.
 */
import { useAtom } from '@xstate/store-react'
import type { EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import type { EditorDocument } from '../document/editorDocument'
import { heardIn, shownIn } from '../document/shownClips'
import { editorWork } from '../work/editorWork'
import { frameOf } from './frameOf'

/** What is seen at the playhead, from the lowest to the highest. */
export const useSeenClips = () => useClipsAtPlayhead(shownIn)
export const useHeardClips = () => useClipsAtPlayhead(heardIn)

function useClipsAtPlayhead(clipsIn: (document: EditorDocument, frame: number) => EditorClip[]) {
  const { document, clock } = useWork(editorWork)
  const all = useAtom(document)
  const find = (sec: number) => clipsIn(all, frameOf(all, sec))
  // The ids are joined into a string because that compares by value: while the same clips are
  // under the playhead it stays equal, whereas a new array would differ each time.
  usePlayerTime(clock.ref, (sec) =>
    find(sec)
      .map(({ id }) => id)
      .join(),
  )
  return find(clock.currentTime)
}
