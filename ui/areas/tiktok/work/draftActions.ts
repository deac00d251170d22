import { invokeProbeMedia } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { changeEach, withChanges } from '../../../kit/changes'
import { lookOf } from '../../../media/videoFiles'
import {
  type ComposeDraft,
  type DraftVideo,
  emptyDraft,
  MOST_VIDEOS,
  newDraftVideo,
  withoutVideos,
  withVideos,
} from './composeDraft'
import { idsOf } from './jobList'
import { sourceKeyOf } from './postedVideos'
import { isProfileEnabled, listProfiles } from './tiktokProfiles'
import type { TikTokActions } from './tiktokState'
import type { TikTokStore } from './tiktokStore'
import { noticeOf, refusalOf, videoPlace } from './videoPlace'

/** Holds what is to be posted before there is an account, which then gets it. */
export const NO_PROFILE = ''

type DraftActions = Pick<
  TikTokActions,
  | 'setActiveProfileId'
  | 'addVideos'
  | 'removeVideo'
  | 'clearVideos'
  | 'setCaption'
  | 'setSettings'
  | 'resetDrafts'
>

export function draftActionsOn(store: TikTokStore): DraftActions {
  const { drafts, selectedTab, freshSettings, notice } = store
  const change = (profileId: string, next: (draft: ComposeDraft) => Partial<ComposeDraft>) =>
    drafts.set((all) => {
      const draft = all[profileId] ?? emptyDraft(freshSettings.get())
      return { ...all, [profileId]: { ...draft, ...next(draft) } }
    })

  return {
    setActiveProfileId(id) {
      const settings = drafts.get()[activeProfileId(store) ?? NO_PROFILE]?.settings
      if (settings && !drafts.get()[id]) change(id, () => ({ settings }))
      selectedTab.set(id)
    },

    async addVideos(account, paths, { evenPosted = false } = {}) {
      const profileId = account ?? NO_PROFILE
      const videos = await Promise.all(
        [...new Set(paths)].map(async (path) => ({ path, sourceKey: await sourceKeyOf(path) })),
      )
      const places = videos.map((video) => videoPlace(store, profileId, video))
      const refusals = places.map((place) => {
        const refusal = refusalOf(place, profileId)
        return refusal === 'posted' && evenPosted ? null : refusal
      })
      const free = videos.filter((_, i) => !refusals[i] && places[i]?.kind !== 'added')
      const room = Math.max(0, MOST_VIDEOS - (drafts.get()[profileId]?.videos.length ?? 0))
      const added = free.slice(0, room).map(({ path }) => path)
      notice.set(noticeOf(profileId, refusals, free.length - added.length))
      moveTo(profileId, added)
    },

    removeVideo: (profileId, id) =>
      change(profileId, ({ videos }) => ({ videos: videos.filter((video) => video.id !== id) })),
    clearVideos: (profileId) => change(profileId, () => ({ videos: [] })),
    setCaption: (profileId, caption) => change(profileId, () => ({ caption })),
    setSettings: (profileId, changes) =>
      change(profileId, ({ settings, videos }) => {
        const { aiGenerated } = changes
        if (aiGenerated === undefined) return { settings: { ...settings, ...changes } }
        // Who turns it on again means the videos for which it was on.
        const isTakenBack =
          aiGenerated && videos.some((video) => video.hasAiSpeech && video.isUndeclared)
        return {
          settings: { ...settings, ...changes, aiGenerated: aiGenerated && !isTakenBack },
          // Of those that come later, the user has not decided yet.
          videos: videos.map((video) => ({
            ...video,
            isUndeclared: !aiGenerated && video.hasAiSpeech !== false,
          })),
        }
      }),
    resetDrafts() {
      drafts.set({})
      notice.set(null)
    },
  }

  /** A video of another draft moves over as it is. */
  function moveTo(profileId: string, paths: string[]) {
    const known = Object.values(drafts.get()).flatMap(({ videos }) => videos)
    const moved = paths.map(
      (path) => known.find((video) => video.path === path) ?? newDraftVideo(path),
    )
    drafts.set((all) => withoutVideos(all, new Set(idsOf(moved))))
    change(profileId, ({ videos }) => ({ videos: [...videos, ...moved] }))
    for (const video of moved) if (!known.includes(video)) inBackground(measure(store, video.path))
  }
}

/** Of the account that the user is composing for. */
export function activeProfileId({ selectedTab }: TikTokStore): string | null {
  const profiles = listProfiles().filter(isProfileEnabled)
  const selected = selectedTab.get()
  return (profiles.find(({ id }) => id === selected) ?? profiles[0])?.id ?? null
}

export function giveToFirstAccount(store: TikTokStore): void {
  const { [NO_PROFILE]: waiting, ...others } = store.drafts.get()
  const profileId = activeProfileId(store)
  if (!waiting || profileId === null) return
  const draft = others[profileId] ?? emptyDraft(store.freshSettings.get())
  const videos = [...draft.videos, ...waiting.videos]
  store.drafts.set({ ...others, [profileId]: { ...draft, videos } })
}

/** Learns anew whether a video can be posted. */
export async function measure({ drafts }: TikTokStore, path: string): Promise<void> {
  const info = await invokeProbeMedia(path)
  const found = await lookOf(path, info)
  const hasAiSpeech = info.has_ai_speech ?? false
  const look = (video: DraftVideo) => {
    if (video.path !== path) return video
    if (found.fault) return withChanges(video, found)
    const isUndeclared = hasAiSpeech && video.isUndeclared
    return withChanges(video, { fault: undefined, ...found, hasAiSpeech, isUndeclared })
  }
  drafts.set((all) => withVideos(all, (videos) => changeEach(videos, look)))
}
