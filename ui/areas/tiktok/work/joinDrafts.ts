import type { ComposeDraft, Drafts } from './composeDraft'
import { idsOf } from './jobList'

/** The drafts of a project on this computer and on another one, since both had the same `before`. */
export interface Versions {
  before: Drafts
  ours: Drafts
  theirs: Drafts
}

const idsIn = (drafts: Drafts) => Object.values(drafts).flatMap(({ videos }) => idsOf(videos))

/** The videos here that the other computer has posted or removed since. */
export function takenThere({ before, ours, theirs }: Versions): string[] {
  const there = new Set(idsIn(theirs))
  const known = new Set(idsIn(before))
  return idsIn(ours).filter((id) => known.has(id) && !there.has(id))
}

/** What both have made of them. What was changed on both is as it was left here. */
export function joinedDrafts(versions: Versions): Drafts {
  const { before, ours, theirs } = versions
  const taken = new Set(takenThere(versions))
  const known = new Set([...idsIn(ours), ...idsIn(before)])
  const joined = (id: string): ComposeDraft[] => {
    const [own, other] = [ours[id], theirs[id]]
    const draft = own && other ? withTheirs(own, other, before[id]) : (own ?? other)
    if (!draft) return []
    const kept = (own?.videos ?? []).filter((video) => !taken.has(video.id))
    const added = (other?.videos ?? []).filter((video) => !known.has(video.id))
    return [{ ...draft, videos: [...kept, ...added] }]
  }
  const accounts = new Set([...Object.keys(ours), ...Object.keys(theirs)])
  return Object.fromEntries([...accounts].flatMap((id) => joined(id).map((draft) => [id, draft])))
}

function withTheirs(own: ComposeDraft, other: ComposeDraft, before?: ComposeDraft): ComposeDraft {
  const settings = unlessChanged(own.settings, other.settings, before?.settings)
  return { ...unlessChanged(own, other, before), settings }
}

/** The other's fields where the own ones are as before. */
function unlessChanged<Fields extends object>(own: Fields, other: Fields, before?: Fields): Fields {
  const isAsBefore = (name: keyof Fields) =>
    JSON.stringify(own[name]) === JSON.stringify(before?.[name])
  const names = Object.keys({ ...own, ...other }) as (keyof Fields)[]
  const joined = names.map((name) => [name, (isAsBefore(name) ? other : own)[name]])
  return Object.fromEntries(joined)
}
