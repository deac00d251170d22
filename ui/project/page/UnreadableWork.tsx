/*
 * Shows a card in place of a tool whose draft could not be read, with two ways on. Retry has the
 * work begin again from the same file; starting over has the host set the file aside first. The
 * card has no callback for success: the page drops it once the work no longer reports an
 * unreadable draft.
 */
import { useMutation } from '@tanstack/react-query'
import { FileWarning } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { draftPlace } from '../../../common/projects'
import { invokeDraftSetAside, joinHostPath } from '../../client/ipcClient'
import { Button } from '../../kit/controls/Button'
import type { UnreadableDraft } from '../projectDraft'
import type { ProjectTool } from '../tools'
import { beginAgain, type ProjectWork } from '../work'
import { useProjectTexts } from './projectTexts'
import { StatusCard } from './StatusCard'

interface UnreadableWorkProps {
  tool: ProjectTool
  work: ProjectWork
  draft: UnreadableDraft
}

/** Stands in for a tool until its draft can be read, or the user does without it. */
export function UnreadableWork({ tool, work, draft }: UnreadableWorkProps) {
  const { t } = useTranslation()
  const texts = useProjectTexts()
  const { projectDir, name, isNewer } = draft
  // The name from the menu is preferred, where the tool has one.
  const toolName = t(tool.menuNameKey ?? tool.nameKey)
  const retry = useMutation({ mutationFn: () => beginAgain(work) })
  const beginAnew = useMutation({
    async mutationFn() {
      // Must be done before beginning again, or the same file would be read and fail once more. If
      // it fails, the second step is not reached and the draft stays where it is.
      await invokeDraftSetAside(projectDir, name)
      await beginAgain(work)
    },
  })
  // Both actions end in beginAgain for the same work, so either one blocks both buttons.
  const isBusy = retry.isPending || beginAnew.isPending
  // The message of an earlier failure is hidden while a new attempt runs.
  const hasFailed = !isBusy && (retry.isError || beginAnew.isError)
  return (
    <StatusCard
      icon={<FileWarning className="text-warning" />}
      title={isNewer ? texts.needsUpdate(toolName) : texts.unreadable(toolName)}
      message={isNewer ? texts.savedByNewer : texts.damaged}
      actions={
        <>
          <Button
            variant="outline"
            loading={beginAnew.isPending}
            disabled={isBusy}
            onClick={() => beginAnew.mutate()}
          >
            {texts.beginAnew}
          </Button>
          <Button loading={retry.isPending} disabled={isBusy} onClick={() => retry.mutate()}>
            {t('update.retry')}
          </Button>
        </>
      }
    >
      <p className="text-balance text-sm">{texts.keptBeside}</p>
      <p className="wrap-anywhere text-muted-foreground text-sm">
        {joinHostPath(projectDir, `${draftPlace(name)}.json`)}
      </p>
      {hasFailed && (
        <p role="alert" className="text-balance text-destructive-foreground text-sm">
          {texts.folderOutOfReach}
        </p>
      )}
    </StatusCard>
  )
}
