import { useTranslation } from 'react-i18next'
import type { StepTexts } from '../kit/canvas/nodeParts'
import type { StepKey } from './tools'

/** What stands above a step of a workflow. The description has the same key with "Desc" appended. */
export function useStepTexts(key: StepKey): Required<StepTexts> {
  const { t } = useTranslation()
  return { title: t(key), description: t(`${key}Desc`) }
}
