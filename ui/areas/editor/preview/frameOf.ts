import { clamp } from '../../../../common/arithmetic'
import { frameAt } from '../../../../common/editor/frames'
import type { EditorDocument } from '../document/editorDocument'
import { videoEndSec } from '../document/shownClips'

/** The frame of the video that is seen at a time; at its end, the last one. */
export const frameOf = (document: EditorDocument, sec: number): number =>
  clamp(frameAt(sec), 0, Math.max(0, frameAt(videoEndSec(document)) - 1))
