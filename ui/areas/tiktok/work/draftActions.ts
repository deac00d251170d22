/*
 * Changes the drafts in which videos wait to be posted, one for each account and one for videos
 * that have no account yet. Adding, assigning, sharing out and undoing all end in `moveTo`, which
 * takes videos out of the drafts that hold them before it inserts them elsewhere. Videos are found
 * by path across the drafts, so adding one that another draft holds moves it with what was chosen
 * for it. New videos are probed in the background, and `measure` writes the result to wherever the
 * video is by then.
 */
import { invokeProbeMedia } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { changeEach, withChanges } from '../../../kit/changes'
import { lookOf } from '../../../media/videoFiles'
import {
  type ComposeDraft,
  changedDraft,
  type Drafts,
  type DraftVideo,
  emptyDraft,
  MOST_VIDEOS,
  newDraftVideo,
  withoutVideos,
  withVideos,
} from './composeDraft'
import { idsOf } from './jobList'
import { removeVideos } from './moveVideos'
import { sourceKeyOf } from './postedVideos'
import { findProfile, isProfileEnabled, listProfiles } from './tiktokProfiles'
import type { TikTokActions } from './tiktokState'
import { learn, type TikTokStore } from './tiktokStore'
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
  | 'setLeftOut'
  | 'assign'
  | 'shareOut'
  | 'copyToAll'
  | 'undoMove'
>

export function draftActionsOn(store: TikTokStore): DraftActions {
  const { drafts, selectedTab, freshSettings, notice } = store
  // An account without a draft gets an empty one with fresh settings first, so callers need not
  // check. `next` sees the draft as it is at the moment of the change.
  const change = (profileId: string, next: (draft: ComposeDraft) => Partial<ComposeDraft>) =>
    drafts.set((all) => {
      const draft = all[profileId] ?? emptyDraft(freshSettings.get())
      return { ...all, [profileId]: changedDraft(draft, next(draft)) }
    })

  return {
    setActiveProfileId(id) {
      // Read before the tab changes, as `activeProfileId` depends on it. An account opened for the
      // first time starts with the settings of the one just left; an existing draft keeps its own.
      const settings = drafts.get()[activeProfileId(store) ?? NO_PROFILE]?.settings
      if (settings) drafts.set((all) => (all[id] ? all : { ...all, [id]: emptyDraft(settings) }))
      selectedTab.set(id)
    },

    async addVideos(account, paths, { evenPosted = false } = {}) {
      const profileId = account ?? NO_PROFILE
      const videos = await Promise.all(
        [...new Set(paths)].map(async (path) => ({ path, sourceKey: await sourceKeyOf(path) })),
      )
      // Places are judged only after the last wait. From here on nothing is awaited, so the drafts
      // can't change between this check and the move.
      const placed = videos.map((video) => ({
        path: video.path,
        place: videoPlace(store, profileId, video),
      }))
      const refusals = placed.map(({ place }) => refusalOf(place, profileId, { evenPosted }))
      const free = placed.filter(({ place }, i) => !refusals[i] && place.kind !== 'added')
      // Room is what the draft has left. With room for 2 and 5 free videos, the first 2 are added
      // and the notice reports 3 too many.
      const room = Math.max(0, MOST_VIDEOS - (drafts.get()[profileId]?.videos.length ?? 0))
      const added = free.slice(0, room).map(({ path, place }) => ({
        ...(findVideo(path) ?? newDraftVideo(path)),
        ...(place.kind === 'posted' && { evenPosted }),
      }))
      // Notes where each video was, which `undoMove` needs, so it must run before `moveTo`. Videos
      // from a draft whose account isn't found are not listed and can't be moved back.
      const moved = added.flatMap(({ id, path }) => {
        const from = findOwner(path)
        if (!from || from === profileId || !findProfile(from)) return []
        const place = drafts.get()[from]?.videos.findIndex((video) => video.id === id) ?? 0
        return [{ id, from, place }]
      })
      notice.set(noticeOf(profileId, refusals, { tooMany: free.length - added.length, moved }))
      // Must be worked out before the move, after which each added video would be found in a draft
      // and none would be measured.
      const fresh = added.filter(({ path }) => !findVideo(path))
      moveTo(profileId, added)
      for (const { path } of fresh) inBackground(measure(store, path))
    },

    removeVideo: (id) => removeVideos(store, [id]),
    clearVideos: (profileId) => removeVideos(store, idsOf(drafts.get()[profileId]?.videos ?? [])),
    setCaption: (profileId, caption) => change(profileId, () => ({ caption })),
    setSettings: (profileId, changes) =>
      change(profileId, ({ settings, videos }) => {
        const { aiGenerated } = changes
        if (aiGenerated === undefined) return { settings: { ...settings, ...changes } }
        // Who turns it on again means the videos for which it was on.
        const isTakenBack =
          aiGenerated && videos.some((video) => video.hasAiSpeech && video.isUndeclared)
        // If a video with AI speech had been undeclared, turning the switch on only takes that
        // back: the setting for the whole draft stays off, and videos without such speech are not
        // declared.
        return {
          settings: { ...settings, ...changes, aiGenerated: aiGenerated && !isTakenBack },
          // Of those that come later, the user has not decided yet.
          videos: changeEach(videos, (video) => {
            // A video not measured yet has `hasAiSpeech` undefined and is marked too. `measure`
            // drops the mark if it finds no AI speech.
            const isUndeclared = !aiGenerated && video.hasAiSpeech !== false
            return isUndeclared === (video.isUndeclared ?? false)
              ? video
              : { ...video, isUndeclared, changedAt: Date.now() }
          }),
        }
      }),
    resetDrafts() {
      // The ids are collected while the drafts still exist. Emptying them afterwards also drops
      // captions and settings.
      removeVideos(store, idsOf(Object.values(drafts.get()).flatMap(({ videos }) => videos)))
      drafts.set({})
      notice.set(null)
    },
    setLeftOut: (profileId, isLeftOut) => change(profileId, () => ({ isLeftOut })),

    // Moves only the videos; the caption and settings they waited with are not copied, unlike in
    // `shareOut`.
    assign(profileId) {
      const videos = drafts.get()[NO_PROFILE]?.videos ?? []
      if (profileId) moveTo(profileId, videos)
      else dealOut(videos)
    },
    shareOut(profileId) {
      const { videos = [], caption = '', settings } = drafts.get()[profileId] ?? {}
      // Caption and settings must be in place for each enabled account before the videos are
      // dealt. The account they come from gets its share too if it is enabled.
      for (const { id } of listProfiles().filter(isProfileEnabled)) {
        change(id, () => ({ caption, ...(settings && { settings }) }))
      }
      dealOut(videos)
    },

    copyToAll(profileId) {
      const { caption, settings } = drafts.get()[profileId] ?? emptyDraft(freshSettings.get())
      // Of the settings, only the interval is copied. The rest stays as each account has it.
      const { scheduleIntervalMinutes } = settings
      for (const { id } of listProfiles().filter(isProfileEnabled)) {
        change(id, (draft) => ({
          caption,
          settings: withChanges(draft.settings, { scheduleIntervalMinutes }),
        }))
      }
    },

    // Lower places go first. If a and b were taken from a, b, c, d, then a returns to place 0 and
    // b to place 1; the other way round, b would land behind c. A video that has since left the
    // drafts is skipped.
    undoMove() {
      const { moved = [] } = notice.get() ?? {}
      notice.set(null)
      const videos = Object.values(drafts.get()).flatMap((draft) => draft.videos)
      // Each finds those before it in their places.
      for (const { id, from, place } of moved.toSorted((one, other) => one.place - other.place)) {
        const own = videos.filter((video) => video.id === id)
        moveTo(from, own, place)
      }
    },
  }

  function findOwner(path: string) {
    const owner = Object.entries(drafts.get()).find(([, { videos }]) =>
      videos.some((video) => video.path === path),
    )
    return owner?.[0]
  }

  function findVideo(path: string) {
    const all = Object.values(drafts.get()).flatMap(({ videos }) => videos)
    return all.find((video) => video.path === path)
  }

  function dealOut(videos: DraftVideo[]) {
    const ids = idsOf(listProfiles().filter(isProfileEnabled))
    // Rounding up gives the earlier accounts the larger shares: 7 videos for 3 accounts start at
    // 0, 3 and 5, which makes 3, 2 and 2. Without an enabled account the loop doesn't run and the
    // videos stay where they are.
    const start = (index: number) => Math.ceil((index * videos.length) / ids.length)
    for (const [index, id] of ids.entries()) {
      moveTo(id, videos.slice(start(index), start(index + 1)))
    }
  }

  /** What is in another draft leaves it, as it is. */
  function moveTo(profileId: string, videos: DraftVideo[], place = Infinity) {
    // The new `changedAt` marks the move as a change of the video itself.
    const moved = videos.map((video) => ({ ...video, changedAt: Date.now() }))
    drafts.set((all) => withoutVideos(all, new Set(idsOf(videos))))
    change(profileId, (draft) => ({
      videos: draft.videos.toSpliced(place, 0, ...moved),
      isLeftOut: draft.isLeftOut && draft.videos.length > 0, // others were meant
    }))
  }
}

/** Of the account that the user is composing for: the first one that they have added, until they choose another. */
export function activeProfileId({ selectedTab }: TikTokStore): string | null {
  const profiles = listProfiles().filter(isProfileEnabled)
  const selected = profiles.find(({ id }) => id === selectedTab.get())
  // Also the fallback when the chosen account has been disabled. The choice itself is kept, so it
  // counts again once the account is enabled.
  return (selected ?? profiles.at(-1))?.id ?? null
}

/**
 * Drafts whose videos without an account are those of the only one. With several accounts, or once they were meant for
 * another, the user says which one gets them.
 */
export function withOnlyAccount(store: TikTokStore, drafts: Drafts): Drafts {
  const { [NO_PROFILE]: waiting, ...others } = drafts
  const profileId = activeProfileId(store)
  const count = listProfiles().filter(isProfileEnabled).length
  if (!waiting || profileId === null) return drafts
  // `kept` is on videos that have come back from an account, so even a single account may not be
  // the one they were meant for.
  const isUnclear = count > 1 || waiting.videos.some(({ kept }) => kept)
  if (waiting.videos.length > 0 && isUnclear) return drafts
  const draft = others[profileId] ?? emptyDraft(store.freshSettings.get())
  const videos = [...draft.videos, ...waiting.videos]
  // Only the videos are taken over, behind those already there. The waiting draft's caption and
  // settings are dropped, and an empty waiting draft disappears even with several accounts.
  return { ...others, [profileId]: { ...draft, videos } }
}

/** Learns anew whether a video can be posted. */
export async function measure(store: TikTokStore, path: string): Promise<void> {
  // Probing takes time, in which the video may move or be removed. The result is therefore matched
  // by path over all drafts.
  const info = await invokeProbeMedia(path)
  const found = await lookOf(path, info)
  const hasAiSpeech = info.has_ai_speech ?? false
  const look = (video: DraftVideo) => {
    if (video.path !== path) return video
    if (found.fault) return withChanges(video, found)
    const isUndeclared = hasAiSpeech && video.isUndeclared
    // `fault` is cleared first, so a file that could not be used before and now can loses its old
    // fault.
    return withChanges(video, { fault: undefined, ...found, hasAiSpeech, isUndeclared })
  }
  learn(store, (all) => withVideos(all, (videos) => changeEach(videos, look)))
}
