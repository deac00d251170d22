import type { ComponentType } from 'react'
import type { EditorClip } from '../../../../common/editor'
import { AudioFxSection } from './AudioFxSection'
import { ChromaSection } from './ChromaSection'
import { ColorSection } from './ColorSection'
import { CropSection } from './CropSection'
import { FadeSection } from './FadeSection'
import type { InspectorTool } from './inspectorTools'
import { LayoutSection } from './LayoutSection'
import { MotionSection } from './MotionSection'
import { PipSection } from './PipSection'
import { PlaybackSection } from './PlaybackSection'
import { ShapeSection } from './ShapeSection'
import { SoundSection } from './SoundSection'
import { SpeedSection } from './SpeedSection'
import { TextSection } from './TextSection'

/** What can be changed of a clip. */
export const SECTIONS: Record<InspectorTool, ComponentType<{ clip: EditorClip }>> = {
  text: TextSection,
  shape: ShapeSection,
  layout: LayoutSection,
  crop: CropSection,
  pip: PipSection,
  color: ColorSection,
  chroma: ChromaSection,
  motion: MotionSection,
  playback: PlaybackSection,
  sound: SoundSection,
  speed: SpeedSection,
  audioFx: AudioFxSection,
  fade: FadeSection,
}
