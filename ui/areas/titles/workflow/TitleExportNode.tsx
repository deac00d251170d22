/*
 * Hands the texts that useExportTexts derives to the shared export node, and places the format
 * choice and the warning about late texts in it. The format is locked during a render, and a
 * change without a format is dropped.
 */
import { ExportFormatPicker } from '../../../project/exportWorkflow/ExportFormatPicker'
import { ExportNode } from '../../../project/exportWorkflow/ExportNode'
import { LateTexts } from './LateTexts'
import { useTitleWorkflow } from './titleWorkflow'
import { useExportTexts } from './useExportTexts'

/** How the videos are written, and the button that does it. */
export function TitleExportNode() {
  const { state, actions } = useTitleWorkflow()
  return (
    <ExportNode {...useExportTexts()}>
      <ExportFormatPicker
        settings={{ format: state.format }}
        disabled={state.rendering}
        onChange={({ format }) => format && actions.handleFormatChange(format)}
      />
      <LateTexts />
    </ExportNode>
  )
}
