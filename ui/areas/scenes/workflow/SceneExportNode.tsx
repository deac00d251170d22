/*
 * Renders the export step from the plan in the workflow context: the button, what an export would
 * yield, the question about unedited videos, and the format picker. While a run is on, both the
 * button and the picker are disabled.
 */
import { useTranslation } from 'react-i18next'
import { ExportFormatPicker } from '../../../project/exportWorkflow/ExportFormatPicker'
import { ExportNode } from '../../../project/exportWorkflow/ExportNode'
import { countClips } from '../work/sceneList'
import { sum, useSceneWorkflow } from './sceneWorkflow'

/** How the clips are saved, and the button that does it. */
export function SceneExportNode() {
  const { t } = useTranslation()
  const { state, actions, plan } = useSceneWorkflow()
  const isExporting = state.run !== null
  // With two due and two untouched videos, the question offers to save all 4 or just the 2 edited
  // ones. With none due, the "all" answer counts the offered videos instead and takes the `rest`
  // wording.
  const edited = plan.due.length
  const unedited = plan.untouched.length
  const total = edited + unedited
  return (
    <ExportNode
      action={t(isExporting ? 'editWorkflow.saving' : 'sceneWorkflow.exportButton')}
      disabled={isExporting}
      prospect={
        plan.offered.length > 0
          ? t('sceneWorkflow.exportSummary', {
              videos: plan.offered.length,
              files: sum(plan.offered.map(countClips)),
            })
          : t('sceneWorkflow.exportNothing')
      }
      question={{
        title: t('editWorkflow.saveConfirmTitle', { count: unedited }),
        description: t('editWorkflow.saveConfirmDesc', { edited, total }),
        all: t('editWorkflow.saveAllAnyway', {
          count: edited > 0 ? total : plan.offered.length,
          context: edited > 0 ? undefined : 'rest',
        }),
        ready: t('editWorkflow.saveEdited', { count: edited }),
      }}
    >
      <ExportFormatPicker
        settings={state.settings}
        disabled={isExporting}
        onChange={actions.handleSettingsChange}
      />
    </ExportNode>
  )
}
