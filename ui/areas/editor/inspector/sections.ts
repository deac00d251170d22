import type { ComponentType } from 'react'
import type { EditorClip } from '../../../../common/editor'
import type { ClipKind } from '../document/editorDocument'
import { FadeSection } from './FadeSection'
import { LayoutSection } from './LayoutSection'
import { PlaybackSection } from './PlaybackSection'
import { SoundSection } from './SoundSection'
import { SpeedSection } from './SpeedSection'

interface SectionOfClips {
  /** The clips that have it. */
  kinds: ClipKind[]
  Section: ComponentType<{ clip: EditorClip }>
}

/** What can be changed of a clip, in the order in which it is shown. */
export const SECTIONS = {
  layout: { kinds: ['video', 'image', 'text', 'shape'], Section: LayoutSection },
  playback: { kinds: ['video', 'audio'], Section: PlaybackSection },
  sound: { kinds: ['video', 'audio'], Section: SoundSection },
  speed: { kinds: ['video', 'audio'], Section: SpeedSection },
  fade: { kinds: ['video', 'image', 'audio', 'text', 'shape'], Section: FadeSection },
} satisfies Record<string, SectionOfClips>

export type InspectorTool = keyof typeof SECTIONS
