/*
 * Ties each section to its video and audio pools; the list's order also decides how messages name
 * sections and which clip a preview takes.
 */
import type { PoolKey, SectionDurations } from '../../../../common/videos'

export type SectionKey = keyof SectionDurations

interface Section {
  key: SectionKey
  video: PoolKey
  audio: PoolKey
}

/** The parts of every video, in their order. */
export const GENERATOR_SECTIONS: readonly Section[] = [
  { key: 'open', video: 'vOpen', audio: 'aOpen' },
  { key: 'body', video: 'vBody', audio: 'aBody' },
  { key: 'end', video: 'vEnd', audio: 'aEnd' },
]
