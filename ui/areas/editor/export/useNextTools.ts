import { type NextStepTarget, useNextStep } from '../../../project/nextStep/useNextStep'
import { inToolOrder } from '../../../project/tools'
import { madeFilesOf } from './exportFormats'

/** The tools that go on with an exported file. It is mostly ready for the last of them, so that comes first. */
export function useNextTools(path: string): NextStepTarget[] {
  return inToolOrder(useNextStep().targetsOf('video-editor', madeFilesOf(path))).toReversed()
}
