import type { LookEdits, PixelSize } from '../../../../../common/sceneEdits'

/** What every tool's controls get. */
export interface PanelProps {
  /** Of the video, or of the part that is edited on its own. */
  edits: LookEdits
  /** Of the source; 0 until it is known. */
  source: PixelSize
  disabled: boolean
  onEdit(patch: Partial<LookEdits>): void
}
