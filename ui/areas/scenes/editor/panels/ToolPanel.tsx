/*
 * Picks the panel that belongs to a tool and puts a reset button beside it. The panel and the
 * reset both report through the same onEdit, so a reset is an ordinary patch to the edits.
 */
import type { ComponentType } from 'react'
import {
  baseEditedTools,
  type EditToolId,
  type SceneEdits,
  toolResetPatch,
} from '../../../../../common/scenes/edits'
import { CropPanel } from './CropPanel'
import { FlipPanel } from './FlipPanel'
import { LoopPanel } from './LoopPanel'
import type { PanelProps } from './panelProps'
import { ResetToolButton } from './ResetToolButton'
import { ResolutionPanel } from './ResolutionPanel'
import { RotatePanel } from './RotatePanel'
import { SpeedPanel } from './SpeedPanel'
import { turnPatch } from './turnPatch'
import { VolumePanel } from './VolumePanel'

/** Trimming has a toolbar of its own. */
export type LookToolId = Exclude<EditToolId, 'trim'>

/**
 * Being a full Record, this fails to compile when a new tool has no panel.
 */
const TOOL_PANELS: Record<LookToolId, ComponentType<PanelProps>> = {
  volume: VolumePanel,
  crop: CropPanel,
  rotate: RotatePanel,
  flip: FlipPanel,
  resolution: ResolutionPanel,
  speed: SpeedPanel,
  loop: LoopPanel,
}

type ToolPanelProps = PanelProps & { tool: LookToolId; edits: SceneEdits }

/** The controls of one tool, and the way back to how the video was. */
export function ToolPanel({ tool, ...props }: ToolPanelProps) {
  const { edits, source, disabled, onEdit } = props
  const Panel = TOOL_PANELS[tool]
  // Turning back goes through turnPatch because a crop with a preset form was worked out for the
  // present angle: a 9:16 crop made at 90° has to be worked out again for 0°.
  const reset = () => onEdit(tool === 'rotate' ? turnPatch(edits, source, 0) : toolResetPatch(tool))
  // The button works only while this tool is among those that the edits report as changed.
  return (
    <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
      <Panel {...props} />
      <ResetToolButton
        tool={tool}
        disabled={disabled || !baseEditedTools(edits, 0).includes(tool)}
        onClick={reset}
      />
    </div>
  )
}
