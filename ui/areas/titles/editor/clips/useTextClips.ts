import { useAtom } from '@xstate/store-react'
import { useWork } from '../../../../project/work'
import type { TextClip } from '../../clips/textClip'
import { titleWork } from '../../work/titleWork'
import { useClipSelection } from './clipSelection'

const NONE: TextClip[] = []

/** Changes the texts in time of the selected video as they are by then. */
export function useClipChanges() {
  const { state, actions } = useWork(titleWork)
  const change = (next: (present: TextClip[]) => TextClip[]) =>
    actions.handleClipsChange(next(state.get().selectedVideo?.texts ?? NONE))
  return {
    change,
    changeClip: (id: string, changes: Partial<TextClip>) =>
      change((present) => present.map((clip) => (clip.id === id ? { ...clip, ...changes } : clip))),
    removeClip: (id: string) => change((present) => present.filter((clip) => clip.id !== id)),
  }
}

/** The texts in time of the selected video. */
export function useTextClips() {
  const { state } = useWork(titleWork)
  const { clipId } = useClipSelection()
  const clips = useAtom(state, ({ selectedVideo }) => selectedVideo?.texts ?? NONE)
  return { clips, selected: clips.find(({ id }) => id === clipId) ?? null, ...useClipChanges() }
}
