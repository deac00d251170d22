import {
  type ComposeDraft,
  type ComposeDraftFile,
  choicesIn,
  type Drafts,
  type DraftVideo,
} from './composeDraft'

type Saved = Pick<ComposeDraftFile, 'drafts' | 'removed'>

/** The drafts of a project on this computer and on another one. */
export interface Versions {
  /** As the disk had them when they were last read or written here. */
  before: Drafts
  ours: Saved
  theirs: Saved
}

interface Place {
  account: string
  video: DraftVideo
}

const placesIn = (drafts: Drafts) =>
  new Map(
    Object.entries(drafts).flatMap(([account, { videos }]) =>
      videos.map((video): [string, Place] => [video.id, { account, video }]),
    ),
  )

/** It may have come back since. */
const isRemoved = ({ id, changedAt = 0 }: DraftVideo, { removed }: Saved) =>
  (removed?.[id] ?? 0) > changedAt

/**
 * The videos here that were taken out of the drafts on the other computer. Earlier versions say no more than that a
 * video is missing there, which it also is where that computer has never heard of it.
 */
export function takenThere({ before, ours, theirs }: Versions): string[] {
  const [known, there] = [placesIn(before), placesIn(theirs.drafts)]
  const paths = new Set([...there.values()].map(({ video }) => video.path))
  const isMissing = ({ id, path }: DraftVideo) =>
    known.has(id) && !there.has(id) && !paths.has(path)
  return [...placesIn(ours.drafts).values()].flatMap(({ video }) =>
    (theirs.removed ? isRemoved(video, theirs) : isMissing(video)) ? video.id : [],
  )
}

/** What both have made of them. Of each video and each choice, the latest change holds. */
export function joinedDrafts(versions: Versions, isStarted: (id: string) => boolean): Drafts {
  const { before, ours, theirs } = versions
  const taken = new Set(takenThere(versions))
  /** Earlier versions note no times, and then it is whose own is no longer as before. */
  const isTheirs: IsTheirs = (mine = 0, their = 0, isAsBefore) =>
    their > mine || ((!theirs.removed || their === mine) && isAsBefore())
  const [known, own, other] = [placesIn(before), placesIn(ours.drafts), placesIn(theirs.drafts)]
  const places = [...new Map([...own, ...other]).keys()].flatMap((id) => {
    if (taken.has(id) || isStarted(id)) return []
    const [mine, their] = [own.get(id), other.get(id)]
    if (!mine) return !their || isRemoved(their.video, ours) ? [] : their
    if (!their) return mine
    const times = [mine.video.changedAt, their.video.changedAt] as const
    const isOther = isTheirs(...times, () => isSame(mine, known.get(id)))
    return isOther ? { ...their, video: { ...their.video, path: mine.video.path } } : mine
  })
  /** Both may have added the same file. */
  const ids = new Map<string, string>()
  for (const { video } of places) {
    if (video.id < (ids.get(video.path) ?? '\uffff')) ids.set(video.path, video.id)
  }
  const once = places.filter(({ video }) => ids.get(video.path) === video.id)
  const accounts = Object.entries({ ...theirs.drafts, ...ours.drafts })
  return Object.fromEntries(
    accounts.map(([id, draft]) => {
      const choices = joinedChoices(isTheirs, draft, theirs.drafts[id] ?? draft, before[id])
      const videos = once.flatMap(({ account, video }) => (account === id ? video : []))
      return [id, { ...choices, videos }]
    }),
  )
}

/** Whether the other's is right, by the times of both changes. */
type IsTheirs = (
  mine: number | undefined,
  their: number | undefined,
  isAsBefore: () => boolean,
) => boolean

function joinedChoices(
  isTheirs: IsTheirs,
  ours: ComposeDraft,
  theirs: ComposeDraft,
  before?: ComposeDraft,
) {
  const [own, known] = [choicesIn(ours), before && choicesIn(before)]
  const joined = <Fields extends object>(mine: Fields, their: Fields): Fields => {
    const names = Object.keys({ ...mine, ...their }) as (keyof Fields & string)[]
    const latest = names.map((name) => {
      const times = [ours.changedAt?.[name], theirs.changedAt?.[name]] as const
      const isOther = isTheirs(...times, () => isSame(own[name], known?.[name]))
      return [name, (isOther ? their : mine)[name]]
    })
    return Object.fromEntries(latest)
  }
  return {
    ...joined(ours, theirs),
    settings: joined(ours.settings, theirs.settings),
    changedAt: joined(ours.changedAt ?? {}, theirs.changedAt ?? {}),
  }
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
