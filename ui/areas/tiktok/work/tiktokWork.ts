import { createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { watchVideos } from '../../../media/videoFiles'
import { loadProjectDraft, saveProjectDraft } from '../../../project/projectDraft'
import { type ProjectWork, type RunningWork, useWork } from '../../../project/work'
import { composeDraftFile } from './composeDraft'
import { draftActionsOn, measure } from './draftActions'
import { stateOf } from './stateOf'
import type { TikTokActions, TikTokState, VideoPlace } from './tiktokState'
import { makeTikTokStore, type TikTokStore } from './tiktokStore'
import { videoPlace } from './videoPlace'

export interface TikTokWork extends RunningWork {
  state: ReadonlyAtom<TikTokState>
  actions: TikTokActions
  /** Read again whenever `state` has changed. The key is that of `sourceKeyOfFile`. */
  placeOf(profileId: string, video: { path: string; sourceKey: string | null }): VideoPlace
}

/** A project's videos that go to TikTok, whatever screen the user is on. */
export const tiktokWork: ProjectWork<TikTokWork> = {
  lossKey: 'tiktok.uploader.runStops',
  async start(project) {
    const stored = await loadProjectDraft(project.dir, 'tiktok-compose', composeDraftFile)
    const store = makeTikTokStore(project, stored ?? { drafts: {}, selectedTab: null })
    const stopSaving = keepDrafts(store)
    const videos = createAtom(() =>
      Object.values(store.drafts.get()).flatMap(({ videos }) => videos),
    )
    const stopWatching = watchVideos(videos, (path) => measure(store, path))
    return {
      state: createAtom(() => stateOf(store)),
      placeOf: (profileId, video) => videoPlace(store, profileId, video),
      actions: {
        ...draftActionsOn(store),
        async start() {},
        cancelAll() {},
        cancelVideo() {},
        cancelVideos() {},
        requeue() {},
      },
      phase: createAtom<'busy' | 'settling' | 'idle'>('idle'),
      stop() {
        stopSaving()
        stopWatching()
      },
    }
  },
}

/** Saves every change, until the returned function is called. */
function keepDrafts({ project, drafts, selectedTab }: TikTokStore) {
  const file = createAtom(() => ({
    version: 1,
    drafts: drafts.get(),
    selectedTab: selectedTab.get(),
  }))
  const saving = file.subscribe((latest) => saveProjectDraft(project.dir, 'tiktok-compose', latest))
  return () => saving.unsubscribe()
}

/** What is to be posted from the open project, and what can be done with it. */
export function useTikTokWork(): TikTokState & Pick<TikTokWork, 'actions' | 'placeOf'> {
  const { state, actions, placeOf } = useWork(tiktokWork)
  return { ...useAtom(state), actions, placeOf }
}
