import { useTranslation } from 'react-i18next'
import { ExportFormatPicker } from '../../../project/exportWorkflow/ExportFormatPicker'
import { ExportNode } from '../../../project/exportWorkflow/ExportNode'
import { exportFileCount, isExportableVideo, sum, useSceneWorkflow } from './sceneWorkflow'

/** How the clips are saved, and the button that does it. */
export function SceneExportNode() {
  const { t } = useTranslation()
  const { state, actions } = useSceneWorkflow()
  const usable = state.videos.filter(({ fault }) => !fault)
  const exportable = usable.filter(isExportableVideo)
  const files = sum(exportable.map(exportFileCount))
  const edited = exportable.length
  return (
    <ExportNode
      action={t(state.run ? 'editWorkflow.saving' : 'sceneWorkflow.exportButton')}
      disabled={state.busy || edited === 0}
      isDone={state.summary?.isComplete === true}
      areAllReady={edited === usable.length}
      question={{
        title: t('editWorkflow.saveConfirmTitle', { count: usable.length - edited }),
        description: t('editWorkflow.saveConfirmDesc', { edited, total: usable.length }),
        all: t('editWorkflow.saveAllAnyway', { count: usable.length }),
        ready: t('editWorkflow.saveEdited', { count: edited }),
      }}
      onExportAll={actions.handleExport}
      onExportReady={actions.handleExportEdited}
    >
      <ExportFormatPicker
        settings={state.settings}
        disabled={state.busy}
        onChange={actions.handleSettingsChange}
      />
      <p className="text-muted-foreground text-sm">
        {edited > 0
          ? t('sceneWorkflow.exportSummary', { videos: edited, files })
          : t('sceneWorkflow.exportNothing')}
      </p>
    </ExportNode>
  )
}
