/*
 * Puts the workflow's export step on the canvas: the caller's format settings on top, the export
 * button below. The plan and the state of the run come from the workflow context, the wording from
 * the props, and `ExportOffer` decides which paths to export.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../kit/canvas/handles'
import { NodeCard, NodeFrame } from '../../kit/canvas/nodeParts'
import { useIsInView } from '../../kit/canvas/useLeadToStep'
import { useStepTexts } from '../useStepTexts'
import { ExportOffer, type ExportTexts } from './ExportOffer'
import { useExportWorkflow } from './exportWorkflow'
import { useLeadTo } from './useLeadTo'

interface ExportNodeProps extends ExportTexts {
  /** How the files are written. */
  children: ReactNode
}

/** Exports the videos of a workflow. */
export function ExportNode({ children, ...offer }: ExportNodeProps) {
  const { t } = useTranslation()
  // The button is merely outlined while this node is out of view, or while another step is due and
  // `offered` outnumbers `due`, as with 5 against 3.
  const { texts, plan, due, run, isBusy, onExport } = useExportWorkflow()
  const leadTo = useLeadTo()
  return (
    <NodeFrame label={t(`${texts}.tabExport`)} step={useStepTexts(`${texts}.step3`)}>
      <TargetHandle position="top" />
      <NodeCard className="gap-3 p-4">
        {children}
        <ExportOffer
          {...offer}
          plan={plan}
          isAside={
            !useIsInView('export') || (due !== 'export' && plan.offered.length > plan.due.length)
          }
          isBusy={isBusy}
          isExporting={run !== null}
          onExport={(paths) => {
            // `ResultsNode` shows the progress as soon as the context has a `run`.
            onExport(paths)
            leadTo('results')
          }}
        />
      </NodeCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
