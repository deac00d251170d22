import { generateComboSpecs } from './commands/videos/combo'
import type { Jobs } from './services/WorkerThread'

export { isBlankCapture } from './overlay/isBlankCapture'

export const planVideos: Jobs['planVideos'] = (request) =>
  generateComboSpecs(
    request.clips,
    request.count,
    request.tolerance,
    request.outputStartIndex,
    request.sectionDurations,
  )
