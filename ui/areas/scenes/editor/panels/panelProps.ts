import type { PixelSize } from '../../../../../common/scenes/crop'
import type { LookEdits } from '../../../../../common/scenes/edits'

/** What every tool's controls get. */
export interface PanelProps {
  /** Of the video, or of the part that is edited on its own. */
  edits: LookEdits
  /** Of the source; 0 until it is known. */
  source: PixelSize
  disabled: boolean
  onEdit(patch: Partial<LookEdits>): void
}
