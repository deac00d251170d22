import { changeEach, withChanges } from '../../../kit/changes'
import { lookAtVideo } from '../../../media/videoFiles'
import {
  type ComposeDraft,
  type DraftVideo,
  emptyDraft,
  MOST_VIDEOS,
  newDraftVideo,
  withoutVideos,
} from './composeDraft'
import { sourceKeyOf } from './postedVideos'
import { isProfileEnabled, listProfiles } from './tiktokProfiles'
import type { AddNotice, TikTokActions } from './tiktokState'
import type { TikTokStore } from './tiktokStore'
import { videoPlace } from './videoPlace'

/** Holds what is to be posted before there is an account, which then gets it. */
const NO_PROFILE = ''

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
      const settings = drafts.get()[activeProfileId(store)]?.settings
      if (settings && !drafts.get()[id]) change(id, () => ({ settings }))
      selectedTab.set(id)
    },

    async addVideos(profileId, paths, { evenPosted = false } = {}) {
      const videos = await Promise.all(
        [...new Set(paths)].map(async (path) => ({ path, sourceKey: await sourceKeyOf(path) })),
      )
      const refused: AddNotice = { profileId, taken: 0, waiting: 0, posted: 0, tooMany: 0 }
      const free = videos.filter((video) => {
        const place = videoPlace(store, profileId, video)
        if (place.kind === 'taken') {
          refused[place.profileId === profileId ? 'waiting' : 'taken']++
          return false
        }
        if (place.kind === 'posted' && !evenPosted) {
          refused.posted++
          return false
        }
        return place.kind !== 'added'
      })
      const room = MOST_VIDEOS - (drafts.get()[profileId]?.videos.length ?? 0)
      const added = free.slice(0, room).map(({ path }) => path)
      refused.tooMany = free.length - added.length
      notice.set(refused)
      moveTo(profileId, added)
    },

    removeVideo: (profileId, id) =>
      change(profileId, ({ videos }) => ({ videos: videos.filter((video) => video.id !== id) })),
    clearVideos: (profileId) => change(profileId, () => ({ videos: [] })),
    setCaption: (profileId, caption) => change(profileId, () => ({ caption })),
    setSettings: (profileId, settings) => change(profileId, () => ({ settings })),
    resetDrafts() {
      drafts.set({})
      notice.set(null)
    },
  }

  /** A video of another draft moves over as it is. */
  function moveTo(profileId: string, paths: string[]) {
    const known = new Map(
      Object.values(drafts.get()).flatMap(({ videos }) =>
        videos.map((video) => [video.path, video]),
      ),
    )
    const moved = paths.map((path): DraftVideo => known.get(path) ?? newDraftVideo(path))
    drafts.set((all) => withoutVideos(all, ({ path }) => paths.includes(path)))
    change(profileId, ({ videos }) => ({ videos: [...videos, ...moved] }))
    for (const path of paths) if (!known.has(path)) void measure(store, path)
  }
}

/** Of the account that the user is composing for. */
export function activeProfileId({ selectedTab }: TikTokStore): string {
  const profiles = listProfiles().filter(isProfileEnabled)
  const selected = selectedTab.get()
  return (profiles.find(({ id }) => id === selected) ?? profiles[0])?.id ?? NO_PROFILE
}

/** Learns anew whether a video can be posted. */
export async function measure({ drafts }: TikTokStore, path: string): Promise<void> {
  const found = await lookAtVideo(path)
  const look = (video: DraftVideo) =>
    video.path === path ? withChanges(video, { fault: undefined, ...found }) : video
  drafts.set((all) =>
    Object.fromEntries(
      Object.entries(all).map(([id, draft]) => [
        id,
        withChanges(draft, { videos: changeEach(draft.videos, look) }),
      ]),
    ),
  )
}
