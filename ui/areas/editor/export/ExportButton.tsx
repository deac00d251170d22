/*
 * Draws the button that starts an export, and the two dialogs that belong to it. A press opens the
 * choice of format; the choice goes to the editor's work, whose atoms then say whether the button
 * shows progress and whether the progress dialog is open. The run lives in that work and not in
 * this component, so the button can go away and come back during an export. It therefore tells the
 * work, through isShown and isAside, whether the user can see what happens.
 */
import { useAtom } from '@xstate/store-react'
import { Upload } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ExportFormat } from '../../../../common/editor'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { SteadyLabel } from '../../../kit/controls/SteadyLabel'
import { useWork } from '../../../project/work'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { ExportFormatDialog } from './ExportFormatDialog'
import { ExportProgressDialog } from './ExportProgressDialog'
import { hideOutcome } from './outcomeToast'

/** Makes a file of the video. While it does, it shows how far it is. */
export function ExportButton() {
  const { t } = useTranslation()
  const { exporting, actions } = useWork(editorWork)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const isRunning = useAtom(exporting.run, (run) => run !== null)
  const summary = useAtom(exporting.summary)
  const refusal = useAtom(exporting.refusal)
  const running = t('videoEditor.exportDialog.running', { context: useAtom(exporting.only) })
  // Rounded while selecting, so a new render comes with a new whole number and not with each small
  // step.
  const percent = useAtom(exporting.percent, Math.round)
  const [isPicking, setPicking] = useState(false)
  const isAside = useAtom(exporting.isAside)
  useEffect(() => {
    exporting.isShown.set(true)
    // A summary that came while the button was away opens the dialog at once, and need not be told
    // in a second place.
    if (exporting.summary.get()) hideOutcome()
    return () => {
      exporting.isShown.set(false)
      exporting.isAside.set(true) // a message may have led the user away from the dialog
    }
  }, [exporting])

  function pick(format: ExportFormat) {
    setPicking(false)
    // Leaving the editor or closing the dialog during an earlier run has left this true, and the
    // new run would then start without its dialog.
    exporting.isAside.set(false)
    actions.exportAs(format)
  }
  // While the export runs, closing merely puts the dialog aside, and a press on the button brings
  // it back. Afterwards the dialog is held open by the summary or the refusal, so closing has to
  // go through the action.
  function close() {
    if (isRunning) exporting.isAside.set(true)
    else actions.closeExport()
  }
  return (
    <>
      <Button
        size="sm"
        disabled={isEmpty && !isRunning}
        onClick={() => (isRunning ? exporting.isAside.set(false) : setPicking(true))}
      >
        {isRunning ? (
          <SteadyLabel icon={<Spinner />} others={[`${running} 100%`]}>
            {running} {percent}%
          </SteadyLabel>
        ) : (
          <>
            <Upload />
            {t('videoEditor.export')}
          </>
        )}
      </Button>
      <ExportFormatDialog open={isPicking} onPick={pick} onClose={() => setPicking(false)} />
      <ExportProgressDialog
        open={(isRunning && !isAside) || summary !== null || refusal !== null}
        onClose={close}
      />
    </>
  )
}
