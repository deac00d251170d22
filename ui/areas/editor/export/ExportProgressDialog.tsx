/*
 * Shows an export while it runs and what came of it, in one dialog that changes its content. The
 * state is read from the atoms of the editor's work: a run leads to the progress view, a refusal
 * or a summary to the outcome view. What was shown last is kept in local state, because the atoms
 * may be empty again before the dialog has faded out. Both views get the same close button from
 * the parent component, which also looks after the focus. After a success the outcome view offers
 * tools that can go on with the file.
 */
import { useAtom } from '@xstate/store-react'
import { CircleCheck, CircleX, FolderOpen } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Progress } from '../../../kit/controls/Progress'
import { Spinner } from '../../../kit/controls/Spinner'
import { TimeLeft } from '../../../kit/job/JobWorking'
import {
  Dialog,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { useReveal } from '../../../media/useReveal'
import { ExportFailures } from '../../../project/exportWorkflow/ExportFailures'
import type { ExportSummary } from '../../../project/exportWorkflow/videoExport'
import { NextStepButton } from '../../../project/nextStep/NextStepButton'
import { useWork } from '../../../project/work'
import { editorWork } from '../work/editorWork'
import { madeFilesOf } from './exportFormats'
import { useNextTools } from './useNextTools'

/** Why there was nothing to export, or what came of it. */
type Outcome = 'noClips' | 'noAudio' | ExportSummary

/**
 * The parent decides when the dialog is open. This component finds out by itself what to show in
 * it.
 */
interface ExportProgressDialogProps {
  open: boolean
  /** The export goes on, and the user with something else. */
  onClose(): void
}

/** How far the export is, and then how it went. */
export function ExportProgressDialog({ open, onClose }: ExportProgressDialogProps) {
  const { t } = useTranslation()
  const { exporting } = useWork(editorWork)
  const isRunning = useAtom(exporting.run, (run) => run !== null)
  const refusal = useAtom(exporting.refusal)
  const summary = useAtom(exporting.summary)
  // A run hides what an earlier export left behind. With no run, a refusal goes before a summary,
  // and null means that there is nothing to tell.
  const latest: Outcome | 'running' | null = isRunning ? 'running' : (refusal ?? summary)
  // Stays while the dialog fades out.
  const [shown, setShown] = useState<typeof latest>(latest)
  // Set during the render, so React renders again before the old content reaches the screen. The
  // comparison ends this after one round, and null is passed over: after 'running', a summary and
  // null, the summary stays in shown.
  if (latest && latest !== shown) setShown(latest)

  const close = useRef<HTMLButtonElement>(null)
  // Also true while shown is null, when there is no button yet and the optional call on the ref
  // does nothing.
  const isOver = shown !== 'running'
  // Refusals are strings, so they are not done, and neither is a summary that is not complete.
  const isDone = typeof shown === 'object' && shown?.isComplete
  // The button that had the focus went with what was shown before.
  useEffect(() => {
    // The two views are different components, so React mounts a new close button when one takes
    // the place of the other. By the time this effect runs, the ref points to the new one.
    if (isOver) close.current?.focus()
  }, [isOver])
  // After a success it steps back to an outline, since the first of the next tools is then the
  // prominent button.
  const closeButton = (
    <Button ref={close} variant={isDone ? 'outline' : 'default'} onClick={onClose}>
      {t('videoEditor.exportDialog.close')}
    </Button>
  )
  // While the export runs, a click beside the dialog does not dismiss it. Other ways of closing
  // still end in onClose, where the parent puts the dialog aside.
  return (
    <Dialog open={open} onOpenChange={onClose} disablePointerDismissal={isRunning}>
      <DialogPopup showCloseButton={false} initialFocus={close} className="max-w-md">
        {shown === 'running' ? (
          <Running>{closeButton}</Running>
        ) : (
          shown && <OutcomeView outcome={shown}>{closeButton}</OutcomeView>
        )}
      </DialogPopup>
    </Dialog>
  )
}

const Title = ({ icon, children }: { icon: ReactNode; children: string }) => (
  <DialogTitle className="flex items-center gap-2 [&>svg]:size-5 [&>svg]:shrink-0">
    {icon}
    {children}
  </DialogTitle>
)

/**
 * The cancel button comes from here and the close button from the parent, because they differ in
 * effect: one ends the run, the other leaves it going.
 */
function Running({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  const { exporting, actions } = useWork(editorWork)
  const percent = useAtom(exporting.percent, Math.round)
  // The run may be gone a moment before this view is, and then counts as not cancelled.
  const isCancelled = useAtom(exporting.run, (run) => run?.isCancelled ?? false)
  const context = useAtom(exporting.only)
  const title = t('videoEditor.exportDialog.running', { context })
  // Goes by the rounded number: 0.4 is still 'preparing', 0.5 is already 'encoding', and 99.5 is
  // rounded to 100 and so 'combining', although the run has not ended.
  const step = percent === 0 ? 'preparing' : percent < 100 ? 'encoding' : 'combining'
  return (
    <>
      <DialogHeader>
        <Title icon={<Spinner />}>{title}</Title>
        <DialogDescription>{t(`videoEditor.exportDialog.${step}`, { context })}</DialogDescription>
      </DialogHeader>
      <DialogPanel className="grid gap-2 text-muted-foreground text-sm tabular-nums">
        <Progress value={percent} aria-label={title} />
        <p className="flex justify-between gap-4">
          <span>{percent}%</span>
          {/* How long the clips were prepared says nothing of the rest. */}
          {percent > 0 && <TimeLeft percent={percent} />}
        </p>
      </DialogPanel>
      <DialogFooter>
        <Button variant="outline" disabled={isCancelled} onClick={actions.cancelExport}>
          {t(isCancelled ? 'processing.cancelling' : 'videoEditor.exportDialog.cancel')}
        </Button>
        {children}
      </DialogFooter>
    </>
  )
}

/**
 * Knows three cases. A refusal has the error title and a sentence of its own, a complete summary
 * has the success title and body, and an incomplete summary has the error title with the list of
 * failures in place of a sentence.
 */
function OutcomeView({ outcome, children }: { outcome: Outcome; children: ReactNode }) {
  const { t } = useTranslation()
  const reveal = useReveal()
  const { exporting } = useWork(editorWork)
  // The summary does not say here where the file is. Without a path, both the next tools and the
  // button for the folder are left out.
  const file = useAtom(exporting.file)
  const context = useAtom(exporting.only)
  // From here on null stands for a refusal, whose string is itself the last part of the text key.
  const summary = typeof outcome === 'object' ? outcome : null
  const isDone = summary?.isComplete
  return (
    <>
      <DialogHeader>
        <Title
          icon={
            isDone ? (
              <CircleCheck className="text-success-foreground" />
            ) : (
              <CircleX className="text-destructive-foreground" />
            )
          }
        >
          {t(`videoEditor.exportDialog.${isDone ? 'successTitle' : 'errorTitle'}`, { context })}
        </Title>
        {(isDone || !summary) && (
          <DialogDescription>
            {t(
              `videoEditor.exportDialog.${typeof outcome === 'string' ? outcome : 'successBody'}`,
              {
                context,
              },
            )}
          </DialogDescription>
        )}
      </DialogHeader>
      {summary && !isDone && (
        <DialogPanel>
          <ExportFailures
            failures={summary.failures}
            fileGone={t('videoEditor.exportDialog.fileGone')}
          />
        </DialogPanel>
      )}
      {isDone && file && <NextTools path={file} />}
      <DialogFooter>
        {isDone && file && (
          <Button variant="outline" onClick={() => reveal(file)}>
            <FolderOpen />
            {t('videoEditor.exportDialog.openFolder')}
          </Button>
        )}
        {children}
      </DialogFooter>
    </>
  )
}

/** Leads on with what was exported. */
function NextTools({ path }: { path: string }) {
  // Once the file is sent on, closeExport is called, so the outcome does not wait in the editor
  // for a user who has moved on.
  const { t } = useTranslation()
  const { actions } = useWork(editorWork)
  const tools = useNextTools(path)
  // Without a tool there would be a lead sentence that leads to nothing, so the whole panel is
  // left out.
  if (tools.length === 0) return null
  return (
    <DialogPanel className="flex flex-wrap gap-2">
      <p className="w-full text-sm">{t(`nextStep.lead.${madeFilesOf(path)}`, { count: 1 })}</p>
      {tools.map((tool, index) => (
        <NextStepButton
          key={tool.id}
          target={tool}
          paths={[path]}
          variant={index === 0 ? 'default' : 'outline'}
          size={index === 0 ? 'default' : 'sm'}
          className={index === 0 ? 'w-full' : 'grow'}
          onSent={actions.closeExport}
        >
          <tool.icon />
          {t(tool.menuNameKey ?? tool.nameKey)}
        </NextStepButton>
      ))}
    </DialogPanel>
  )
}
