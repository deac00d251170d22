import {
  clearOverrideTool,
  type EditToolId,
  effectivePartEdits,
  partOverrideTools,
  pickOverrideFields,
  promoteOverride,
  type SceneEdits,
  setPartOverride,
  videoEditedTools,
} from '../../../../common/scenes/edits'
import type { SceneVideo } from '../work/sceneVideo'
import type { ScenePlayer } from './useScenePlayer'

export type PartTarget = ReturnType<typeof usePartTargeting>

/** Always the same, so that parts without any need not be drawn anew. */
const NO_TOOLS: EditToolId[] = []

interface Targeting {
  video: Pick<SceneVideo, 'cuts' | 'edits'>
  player: Pick<ScenePlayer, 'segments' | 'segmentIndex' | 'playing'>
  /** Of the part that is edited on its own; null for the whole video. */
  editingIndex: number | null
  tool: EditToolId
  onEdit(patch: Partial<SceneEdits>): void
}

/** Whether edits go to the whole video or to one part, and what is shown of them. */
export function usePartTargeting({ video, player, editingIndex, tool, onEdit }: Targeting) {
  const { edits } = video
  const { segments, segmentIndex, playing } = player
  const part = editingIndex === null ? null : (segments[editingIndex] ?? null)
  const targetEdits = effectivePartEdits(edits, part)
  const ownTools = part ? partOverrideTools(edits, part) : []
  const showsTarget = tool === 'crop' || (part !== null && !playing)

  return {
    /** Counted from 1. */
    segmentNumber: part && editingIndex !== null ? editingIndex + 1 : null,
    targetEdits,
    /** While the video plays, each part looks as it is set. */
    stageEdits: showsTarget
      ? targetEdits
      : effectivePartEdits(edits, segments[segmentIndex] ?? null),
    toolDots: part ? ownTools : videoEditedTools(video),
    toolIsOwn: ownTools.includes(tool),
    hasOwnEdits: ownTools.length > 0,
    /** What each part has of its own. */
    clipTools: segments.map((segment) => {
      const tools = partOverrideTools(edits, segment)
      return tools.length > 0 ? tools : NO_TOOLS
    }),

    handleEditTarget: (patch: Partial<SceneEdits>) =>
      onEdit(part ? { overrides: setPartOverride(edits, part, pickOverrideFields(patch)) } : patch),
    handleClearTool() {
      if (part) onEdit({ overrides: clearOverrideTool(edits, part, tool) })
    },
    handlePromote() {
      if (part) onEdit(promoteOverride(edits, part))
    },
  }
}
