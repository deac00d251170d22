import { z } from 'zod'
import { flag, listOf, maybe, number, recordOf, text, textOrNull } from '../../../../common/checks'
import { movedPath } from '../../../../common/projects'
import {
  defaultPostSettings,
  type Post,
  type PostSettings,
  postSettings,
} from '../../../../common/tiktok'
import { withChanges } from '../../../kit/changes'
import { baseName } from '../../../kit/format'
import type { VideoLook } from '../../../media/videoFiles'

/** A video that is to be posted. The post has its id until it is on TikTok. */
export interface DraftVideo extends VideoLook {
  id: string
  path: string
  /** When it was to appear, had it been posted. */
  dueAt?: number
  /** A voice made by AI is heard in it. Missing until the file was looked at. */
  hasAiSpeech?: boolean
  /** The user doesn't want that to be declared. */
  isUndeclared?: boolean
  /** The user wants it posted although it was before. */
  evenPosted?: boolean
  /** What was chosen when it was started, before it came back. It holds until the user says otherwise. */
  kept?: KeptChoices
  /** When the user has last changed something about it, in milliseconds since the epoch. */
  changedAt?: number
}

const postChoices = postSettings.pick({
  whoCanWatch: true,
  allowComment: true,
  allowReuse: true,
  discloseContent: true,
  aiGenerated: true,
})

const keptChoices = z.object({
  /** As it was to be posted. */
  caption: text,
  /** For which "{index}" stood there. */
  position: number,
  settings: postChoices,
})
export type KeptChoices = z.infer<typeof keptChoices>

/** By the accounts' profiles. */
export type Drafts = Record<string, ComposeDraft>

/** What an account is to post. */
export interface ComposeDraft {
  videos: DraftVideo[]
  /** `{filename}` and `{index}` stand for what differs from video to video. */
  caption: string
  settings: PostSettings
  /** The next start leaves its videos here. */
  isLeftOut?: boolean
  /** When the user has last changed each choice, by its name, for where another computer changes some as well. */
  changedAt?: Readonly<Record<string, number>>
}

export const MOST_VIDEOS = 200

export const newDraftVideo = (path: string): DraftVideo => ({ id: crypto.randomUUID(), path })

export const emptyDraft = (settings: PostSettings): ComposeDraft => ({
  videos: [],
  caption: '',
  settings,
})

const draftVideo = z
  .object({
    id: text,
    path: text,
    durationSecs: maybe(number),
    width: maybe(number),
    height: maybe(number),
    dueAt: maybe(number),
    hasAiSpeech: maybe(flag),
    isUndeclared: maybe(flag),
    evenPosted: maybe(flag),
    kept: maybe(keptChoices),
    changedAt: maybe(number),
  })
  .or(text.transform(newDraftVideo)) // earlier versions kept the path alone

const draft = z.object({
  videos: listOf<DraftVideo>(draftVideo),
  caption: text,
  settings: z
    .looseObject({})
    .transform((stored) => ({ ...defaultPostSettings(), ...stored }))
    .pipe(postSettings.catch(() => defaultPostSettings())),
  isLeftOut: maybe(flag),
  changedAt: maybe(recordOf(number)),
})

/** What the user chooses for all videos of a draft, by names. */
export const choicesIn = ({
  caption,
  isLeftOut,
  settings,
}: ComposeDraft): Record<string, unknown> => ({
  ...settings,
  caption,
  isLeftOut,
})

/** A draft that the user has changed. */
export function changedDraft(
  before: ComposeDraft,
  changes: Partial<ComposeDraft>,
  now = Date.now(),
): ComposeDraft {
  const after = { ...before, ...changes }
  const known = choicesIn(before)
  const changed = Object.entries(choicesIn(after)).filter(([name, value]) => value !== known[name])
  const times = changed.map(([name]) => [name, now])
  return { ...after, changedAt: { ...before.changedAt, ...Object.fromEntries(times) } }
}

/** Whether TikTok is told of AI in a video: for a voice made by it, or since the user wants it for all. */
export const isDeclared = (
  { aiGenerated }: PostSettings,
  { hasAiSpeech = false, isUndeclared = false }: DraftVideo,
): boolean => aiGenerated || (hasAiSpeech && !isUndeclared)

/** What a video says that is the so manieth of a form. */
export const expandCaption = (template: string, fileName: string, position: number): string =>
  template.replaceAll('{filename}', () => fileName).replaceAll('{index}', () => String(position))

/** Whether a video says something where it is posted. */
export const hasCaption = ({ caption }: ComposeDraft, { kept }: DraftVideo): boolean =>
  (kept?.caption ?? caption).trim() !== ''

/** In characters, as TikTok counts them. */
const LONGEST_CAPTION = 4000

export const isCaptionTooLong = ({ caption, videos }: ComposeDraft): boolean =>
  ['', ...videos.map(({ path }) => baseName(path))].some(
    (name, index) => expandCaption(caption, name, index).length > LONGEST_CAPTION,
  )

/** What was chosen for a post, for when it comes back. */
export const choicesOf = ({ caption, settings, position = 1 }: Post): KeptChoices => ({
  caption,
  position,
  settings: postChoices.parse(settings),
})

/** Whether the form says something else by now than what a video was started with. */
export function isDisputed({ caption, settings }: ComposeDraft, video: DraftVideo): boolean {
  const { kept, path } = video
  if (!kept) return false
  const now = { ...postChoices.parse(settings), aiGenerated: isDeclared(settings, video) }
  return (
    expandCaption(caption, baseName(path), kept.position) !== kept.caption ||
    Object.entries(kept.settings).some(([name, value]) => now[name as keyof typeof now] !== value)
  )
}

/** The drafts of a project as they are kept with it. */
export const composeDraftFile = z.object({
  version: z.literal([1, 2, 3]), // the first knew nothing of AI speech, the second of what a video keeps
  /** By the accounts' profiles; under an empty id what came before there was an account. */
  drafts: recordOf<ComposeDraft>(draft),
  selectedTab: textOrNull,
  // Earlier versions drop what follows, and `changedAt`, which takes nothing from the user.
  /** When the user has removed a video from its draft, by its id. */
  removed: maybe(recordOf(number)),
  /** Where the project was. */
  dir: maybe(text),
})
export type ComposeDraftFile = z.infer<typeof composeDraftFile>

/** The project may have another path on the computer that has saved the drafts. */
export const asIn = (dir: string, { drafts, ...file }: ComposeDraftFile): ComposeDraftFile => ({
  ...file,
  drafts: withVideos(drafts, (videos) =>
    videos.map((video) => ({
      ...video,
      path: movedPath(video.path, [{ from: file.dir ?? dir, to: dir }]),
    })),
  ),
})

/** Drafts in which nothing changes stay as they are. */
export function withVideos(drafts: Drafts, change: (videos: DraftVideo[]) => DraftVideo[]): Drafts {
  const entries = Object.entries(drafts).map(([id, draft]): [string, ComposeDraft] => [
    id,
    withChanges(draft, { videos: change(draft.videos) }),
  ])
  return entries.every(([id, draft]) => draft === drafts[id]) ? drafts : Object.fromEntries(entries)
}

export const withoutVideos = (drafts: Drafts, ids: ReadonlySet<string>): Drafts =>
  withVideos(drafts, (videos) =>
    videos.some(({ id }) => ids.has(id)) ? videos.filter(({ id }) => !ids.has(id)) : videos,
  )
