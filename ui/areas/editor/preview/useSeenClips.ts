import { useAtom } from '@xstate/store-react'
import type { EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { shownIn } from '../document/shownClips'
import { editorWork } from '../work/editorWork'
import { frameOf } from './frameOf'

/** What is seen at the playhead, from the lowest to the highest. */
export function useSeenClips(): EditorClip[] {
  const { document, clock } = useWork(editorWork)
  const all = useAtom(document)
  const seen = (sec: number) => shownIn(all, frameOf(all, sec))
  usePlayerTime(clock.ref, (sec) =>
    seen(sec)
      .map(({ id }) => id)
      .join(),
  )
  return seen(clock.currentTime)
}
