import { useWork } from '../../../project/work'
import { usePlayerTime } from '../../../timeline/usePlayerTime'
import { editorWork, useEditorDocument } from '../work/editorWork'
import type { EditorCommand } from './commands'

/** As the document is now, and where the video stands. */
export function useIsPossible({ isPossible }: EditorCommand): boolean {
  const work = useWork(editorWork)
  useEditorDocument(() => isPossible(work))
  return usePlayerTime(work.clock.ref, () => isPossible(work))
}
