/*
 * Turns the state and the plan of the title workflow into the texts of the export button, the line
 * about what it would do, and the question about videos without a text. An obstacle takes the
 * place of the prospect. The hooks read the workflow context, so they work only within its
 * provider.
 */
import { useTranslation } from 'react-i18next'
import type { ExportTexts } from '../../../project/exportWorkflow/ExportOffer'
import { useLayerLabel } from '../design/useLayerName'
import { timeLimitValues } from '../work/timeLimit'
import { isFreeform } from '../work/titleTemplates'
import { useTitleWorkflow } from './titleWorkflow'

/** What an export of the titles would do, or what is in its way. */
export function useExportTexts(): ExportTexts {
  const { t } = useTranslation()
  const { state, plan, designed } = useTitleWorkflow()
  const { canRender, run } = state
  const obstacle = useObstacle()
  const prospect = useProspect()
  const count = plan.due.length
  // Everything not exported yet. With one video due, two untouched and none done, the question
  // offers all 3 or just the 1 with a text. The plan leaves out videos with a fault, so the
  // designed ones are filtered likewise below; otherwise they could outnumber the total.
  const open = count + plan.untouched.length
  const done = plan.done.length
  const total = open + done
  return {
    action: run
      ? t('titleWorkflow.exportingProgress', { current: run.done + 1, total: run.videos.length })
      : t('titleWorkflow.exportButton'),
    disabled: !canRender,
    prospect: obstacle ? { obstacle } : prospect,
    question: {
      title: t('titleWorkflow.exportConfirmTitle', { count: plan.untouched.length }),
      description: t(`titleWorkflow.${done > 0 ? 'exportConfirmRest' : 'exportConfirmDesc'}`, {
        designed: designed.filter(({ fault }) => !fault).length,
        total,
        done,
      }),
      all: t('titleWorkflow.exportAllAnyway', {
        count: open,
        context: count > 0 ? undefined : 'rest',
      }),
      ready: t('titleWorkflow.exportDesigned', { count }),
    },
  }
}

/** What is in the way of an export, if anything. */
function useObstacle() {
  const { t } = useTranslation()
  const layerLabel = useLayerLabel()
  const { timeLimit, startTooLate, missingPictures } = useTitleWorkflow().state
  // Missing pictures come first, so a start that is too late is named only once they are there.
  if (missingPictures.length > 0) {
    const names = missingPictures.map(layerLabel).join(', ')
    return t('titleWorkflow.pictureMissing', { names })
  }
  // The text needs the values of the limit, so without one nothing is reported.
  return startTooLate && timeLimit
    ? t('autoThumbnail.startTooLate', timeLimitValues(timeLimit))
    : null
}

/** What an export would make, or what it still needs. */
function useProspect() {
  const { t } = useTranslation()
  const { state, plan } = useTitleWorkflow()
  const count = plan.offered.length
  const total = plan.due.length + plan.untouched.length + plan.done.length
  // The order matters: without videos neither the template nor the texts are worth a word, and an
  // unready template is named before missing texts.
  if (total === 0) return t('titleWorkflow.exportNothing')
  if (!state.templateReady) {
    const isFree = isFreeform(state.sharedConfig)
    return t(isFree ? 'titleWorkflow.texts.needsContent' : 'autoThumbnail.needsImage')
  }
  if (count === 0) return t('titleWorkflow.exportNothingDesigned')
  // A share of the total is given only if some videos are due and others untouched, as in 1/3 for
  // one and two. Otherwise the offer is all of one kind, and its count is enough.
  return plan.untouched.length === 0 || plan.due.length === 0
    ? t('titleWorkflow.exportSummary', { count })
    : t('titleWorkflow.exportSummaryDesigned', { count, total })
}
