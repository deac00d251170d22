import { useTranslation } from 'react-i18next'
import { ExportFormatPicker } from '../../../project/exportWorkflow/ExportFormatPicker'
import { ExportNode } from '../../../project/exportWorkflow/ExportNode'
import { useLayerLabel } from '../design/useLayerName'
import { timeLimitValues } from '../work/timeLimit'
import { isUsable, useTitleWorkflow } from './titleWorkflow'

/** How the videos are written, and the button that does it. */
export function TitleExportNode() {
  const { t } = useTranslation()
  const { state, actions, designed } = useTitleWorkflow()
  const { format, canRender, run, summary } = state
  const count = designed.filter(isUsable).length
  const total = state.videos.filter(isUsable).length
  return (
    <ExportNode
      action={
        run
          ? t('titleWorkflow.exportingProgress', {
              current: run.done + 1,
              total: run.videos.length,
            })
          : t('titleWorkflow.exportButton')
      }
      disabled={!canRender || count === 0}
      isDone={summary?.isComplete === true}
      areAllReady={count === total}
      question={{
        title: t('titleWorkflow.exportConfirmTitle', { count: total - count }),
        description: t('titleWorkflow.exportConfirmDesc', { designed: count, total }),
        all: t('titleWorkflow.exportAllAnyway', { count: total }),
        ready: t('titleWorkflow.exportDesigned', { count }),
      }}
      onExportAll={actions.handleRender}
      onExportReady={() => actions.handleRenderOnly(designed.map(({ id }) => id))}
    >
      <ExportFormatPicker
        settings={{ format }}
        disabled={run !== null}
        onChange={({ format }) => format && actions.handleFormatChange(format)}
      />
      <Prospect count={count} total={total} />
    </ExportNode>
  )
}

/** What an export would make, or what is in its way. */
function Prospect({ count, total }: { count: number; total: number }) {
  const { t } = useTranslation()
  const layerLabel = useLayerLabel()
  const { timeLimit, startTooLate, templateReady, missingPictures } = useTitleWorkflow().state
  if (missingPictures.length > 0) {
    return (
      <p className="wrap-anywhere text-destructive-foreground text-sm">
        {t('titleWorkflow.pictureMissing', { names: missingPictures.map(layerLabel).join(', ') })}
      </p>
    )
  }
  if (total > 0 && startTooLate && timeLimit) {
    return (
      <p className="text-destructive-foreground text-sm">
        {t('autoThumbnail.startTooLate', timeLimitValues(timeLimit))}
      </p>
    )
  }
  return (
    <p className="text-muted-foreground text-sm">
      {total === 0
        ? t('titleWorkflow.exportNothing')
        : !templateReady
          ? t('titleWorkflow.texts.needsContent')
          : count === 0
            ? t('titleWorkflow.exportNothingDesigned')
            : count === total
              ? t('titleWorkflow.exportSummary', { count })
              : t('titleWorkflow.exportSummaryDesigned', { count, total })}
    </p>
  )
}
