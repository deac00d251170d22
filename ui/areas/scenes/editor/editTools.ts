import {
  CaretsToAxisDashedVertical,
  Crop,
  Gauge,
  type LucideIcon,
  Repeat,
  RotateCcwSquare,
  Scaling,
  Scissors,
  Volume2,
} from 'lucide-react'
import type { EditToolId } from '../../../../common/scenes/edits'

/** What stands for each tool; its name is the text `editWorkflow.tool.<id>`. */
export const EDIT_TOOLS: Record<EditToolId, LucideIcon> = {
  trim: Scissors,
  volume: Volume2,
  crop: Crop,
  rotate: RotateCcwSquare,
  flip: CaretsToAxisDashedVertical,
  resolution: Scaling,
  speed: Gauge,
  loop: Repeat,
}
