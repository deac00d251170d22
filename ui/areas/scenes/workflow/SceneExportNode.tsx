import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../../kit/canvas/nodeParts'
import { Button } from '../../../kit/controls/Button'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { ExportFormatPicker } from '../ExportFormatPicker'
import { exportFileCount, isExportableVideo, sum, useSceneWorkflow } from './sceneWorkflow'
import { useLeadTo } from './useLeadTo'

/** How the clips are saved, and the button that does it. */
export function SceneExportNode() {
  const { t } = useTranslation()
  const { state, actions } = useSceneWorkflow()
  const [isAsking, setAsking] = useState(false)
  const leadTo = useLeadTo()
  const usable = state.videos.filter(({ fault }) => !fault)
  const exportable = usable.filter(isExportableVideo)
  const files = sum(exportable.map(exportFileCount))

  function begin(save: () => void) {
    setAsking(false)
    save()
    leadTo('results')
  }
  const saveAll = () => begin(actions.handleExport)
  const saveEdited = () => begin(actions.handleExportEdited)

  return (
    <NodeFrame label={t('sceneWorkflow.tabExport')} className="w-[480px]">
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4">
        <ExportFormatPicker
          settings={state.settings}
          disabled={state.busy}
          onChange={actions.handleSettingsChange}
        />
        <p className="text-muted-foreground text-sm">
          {exportable.length > 0
            ? t('sceneWorkflow.exportSummary', { videos: exportable.length, files })
            : t('sceneWorkflow.exportNothing')}
        </p>
        <Button
          variant={state.summary?.isComplete ? 'outline' : 'default'}
          disabled={state.busy || exportable.length === 0}
          onClick={() => (exportable.length === usable.length ? saveEdited() : setAsking(true))}
        >
          {t(state.splitting ? 'editWorkflow.saving' : 'sceneWorkflow.exportButton')}
        </Button>
      </NodeCard>
      <ColoredSourceHandle position="right" />
      <Confirmation
        open={isAsking}
        onOpenChange={setAsking}
        title={t('editWorkflow.saveConfirmTitle', { count: usable.length - exportable.length })}
        description={t('editWorkflow.saveConfirmDesc', {
          edited: exportable.length,
          total: usable.length,
        })}
        cancel={t('editWorkflow.cancel')}
      >
        <Button variant="outline" disabled={state.busy} onClick={saveAll}>
          {t('editWorkflow.saveAllAnyway', { count: usable.length })}
        </Button>
        <Button disabled={state.busy} onClick={saveEdited}>
          {t('editWorkflow.saveEdited', { count: exportable.length })}
        </Button>
      </Confirmation>
    </NodeFrame>
  )
}
