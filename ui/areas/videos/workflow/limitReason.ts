/*
 * Puts into words what keeps the user from making videos, or more of them. For a finished
 * estimate, explainStopReason picks a title, the facts and the remedies by the kind of reason; for
 * sections that are too short it also works out how many clips to add and whether others could
 * give some away. Before that stage, missingFiles names sections without usable files. Nothing is
 * stored here: the texts follow from the arguments alone.
 */
import type { TFunction } from 'i18next'
import type {
  ClipItem,
  ClipSet,
  MediaPools,
  SectionDurations,
  ShortSection,
  StopReason,
} from '../../../../common/videos'
import { hasEnoughFiles } from '../work/pools'
import { GENERATOR_SECTIONS, type SectionKey } from './sections'

/** Each section's share of a video with voice-over. */
const SECTION_PROPORTIONS: SectionDurations = { open: 0.15, body: 0.7, end: 0.15 }

/** Why there can't be more videos, and what helps. */
interface LimitExplanation {
  title: string
  lines: string[]
  fixes: string[]
}

/**
 * Voice-over counts only when all three sections have it, as one alone does not make a video with
 * voice.
 */
const clipSetHasVoice = ({ aOpen, aBody, aEnd }: ClipSet) =>
  aOpen.length > 0 && aBody.length > 0 && aEnd.length > 0

export function explainStopReason(
  t: TFunction,
  reason: StopReason,
  max: number,
  clips: ClipSet,
): LimitExplanation {
  const title = max > 0 ? t('review.limitTitle', { max }) : t('review.limitTitleNone')
  if (reason.kind === 'usage_cap') {
    return { title, lines: [t('review.limitUsageCap')], fixes: [t('review.limitUsageCapFix')] }
  }
  if (reason.kind === 'exhausted') {
    const lines = [t('review.limitExhausted', reason.clip_counts)]
    return { title, lines, fixes: [t('review.limitExhaustedFix')] }
  }
  const lines = reason.sections.map((section) => shortSectionLine(t, section))
  // Without voice-over the seconds are set by the user, so the remedy differs and no move between
  // sections is suggested.
  if (!clipSetHasVoice(clips)) {
    return { title, lines, fixes: [t('review.limitShortFixNoVoice')] }
  }
  const move = suggestClipMove(t, reason.sections, clips)
  return { title, lines, fixes: [t('review.limitShortFix'), ...(move === null ? [] : [move])] }
}

const labelOf = (t: TFunction, key: SectionKey) => t(`sections.${key}.label`)

const formatWholeSeconds = (seconds: number) => `${Math.round(seconds)}s`

function shortSectionLine(t: TFunction, section: ShortSection): string {
  const texts = {
    section: labelOf(t, section.section),
    clips: section.clip_count,
    have: formatWholeSeconds(section.have),
    need: formatWholeSeconds(section.need),
  }
  const count = clipsToAdd(section)
  return count === null
    ? t('review.limitShortPart', texts)
    : t('review.limitShortPartAdd', { ...texts, count })
}

/** How many more clips of the usual length close the gap; null where that can't be told. */
function clipsToAdd({ have, need, clip_count }: ShortSection): number | null {
  // Without clips or seconds there is no average length to divide by, and without a gap there is
  // nothing to add.
  if (clip_count === 0 || have <= 0 || need <= have) return null
  // With 10 s in 2 clips and 21 s needed, 11 / 5 = 2.2 is rounded up to 3 clips.
  return Math.ceil((need - have) / (have / clip_count))
}

/** How many seconds a section can give away in whole clips. */
function spareSeconds(clips: ClipItem[], need: number): number {
  const have = clips.reduce((sum, { duration }) => sum + duration, 0)
  // An empty pool gives NaN here, which fails the caller's test for more than 0, so the section is
  // left out.
  const clipSeconds = have / clips.length
  // Rounded down to whole clips of average length: 15.5 s to spare in clips of 5 s gives 15. A
  // section below its own need comes out negative.
  return Math.floor((have - need) / clipSeconds) * clipSeconds
}

/** Whether the other sections have enough to spare. */
function suggestClipMove(t: TFunction, short: ShortSection[], clips: ClipSet): string | null {
  const [first] = short
  if (!first) return null
  // The first short section sets the length of the whole video, from which the needs of the others
  // follow: 21 s of body at 0.7 means 30 s, and 4.5 s each for intro and outro.
  const videoSeconds = first.need / SECTION_PROPORTIONS[first.section]
  // A section that has more than it needs adds 0, so it can't hide the gap of another.
  const shortfall = short.reduce((sum, { have, need }) => sum + Math.max(0, need - have), 0)
  const spares = GENERATOR_SECTIONS.map(({ key, video }) => ({
    key,
    spare: spareSeconds(clips[video], videoSeconds * SECTION_PROPORTIONS[key]),
  })).filter(({ key, spare }) => spare > 0 && !short.some(({ section }) => section === key))
  // With a shortfall of 0 the comparison alone would let an empty list through, and the text would
  // name no section to take from.
  if (spares.reduce((sum, { spare }) => sum + spare, 0) < shortfall || spares.length === 0) {
    return null
  }
  const list = (keys: SectionKey[]) => keys.map((key) => labelOf(t, key)).join(', ')
  return t('review.limitShortMove', {
    from: list(spares.map(({ key }) => key)),
    to: list(short.map(({ section }) => section)),
  })
}

/** The sections that still lack a usable voice-over, once there is one anywhere. */
function missingAudioSections(pools: MediaPools): SectionKey[] {
  // Videos without any voice-over are fine, so nothing is missing until the first audio file is
  // added. From then on an empty pool counts as missing too, since every holds for an empty list.
  if (!hasAnyAudio(pools)) return []
  return GENERATOR_SECTIONS.filter(({ audio }) =>
    pools[audio].every((item) => item.normalizeStatus === 'error'),
  ).map(({ key }) => key)
}

export const hasAnyAudio = (pools: MediaPools): boolean =>
  GENERATOR_SECTIONS.some(({ audio }) => pools[audio].length > 0)

/** What the pools lack for a video; null when nothing does. */
export function missingFiles(t: TFunction, pools: MediaPools, clips: ClipSet): string | null {
  // Video comes first: while it is missing, gaps in the audio are not mentioned. It is judged by
  // the usable clips, audio by the pools, where a file not yet read is enough.
  if (!hasEnoughFiles(clips)) return t('import.blockedMissingVideo')
  const sections = missingAudioSections(pools)
  if (sections.length === 0) return null
  const names = sections.map((key) => labelOf(t, key)).join(', ')
  return t('import.blockedMissingAudio', { sections: names })
}
