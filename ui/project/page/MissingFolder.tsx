/*
 * Shows a status card for a project whose folder is not where it was, and lets the user pick the
 * new place. The picked folder goes to takeUpProject together with the project's id, and what that
 * throws comes back as the error of the mutation, which the card puts into words. Trying the old
 * place again and going back are left to the callbacks of the page.
 */
import { useMutation } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { FolderSearch } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { isFailure } from '../../../common/errors'
import { invokeDialogOpen } from '../../client/ipcClient'
import { Button } from '../../kit/controls/Button'
import { hideFailure, missingFolders } from '../backgroundSaves'
import { takeUpProject } from '../takeUpProject'
import { useProjectTexts } from './projectTexts'
import { StatusCard } from './StatusCard'

interface MissingFolderProps {
  projectId: string
  name: string
  /** Where the folder was. */
  lastDir?: string
  onRetry(): void
  onBack(): void
}

/** Has the user show where the folder of the project is now. */
export function MissingFolder({ projectId, name, lastDir, onRetry, onBack }: MissingFolderProps) {
  const { t } = useTranslation()
  const texts = useProjectTexts()
  // Without a last place the lookup falls back to an empty string.
  const hasChanges = useAtom(missingFolders).includes(lastDir ?? '')
  useEffect(() => {
    // The card says itself that the changes are kept, so the separate notice is put away.
    if (hasChanges) hideFailure()
  }, [hasChanges])
  const locate = useMutation({
    async mutationFn() {
      const picked = await invokeDialogOpen({ title: texts.whereIsIt(name), directory: true })
      // A dialog closed without a choice gives no string; the mutation then ends without an error
      // and the card stays as it is.
      if (typeof picked === 'string') await takeUpProject(picked, projectId)
    },
  })
  // Just this one reason gets a text of its own, as another choice helps there. Other errors are
  // told as a folder that can not be used.
  const isOther =
    isFailure(locate.error, 'InvalidInputError') && locate.error.reason === 'otherFolder'
  return (
    <StatusCard
      icon={<FolderSearch className="text-warning" />}
      title={texts.folderMissing(name)}
      message={texts.folderMissingWhy}
      actions={
        <>
          <Button variant="ghost" onClick={onBack}>
            {t('projects.backToProjects')}
          </Button>
          <Button variant="outline" onClick={onRetry}>
            {t('update.retry')}
          </Button>
          <Button loading={locate.isPending} onClick={() => locate.mutate()}>
            {texts.showFolder}
          </Button>
        </>
      }
    >
      {hasChanges && <p className="text-balance text-sm">{texts.changesKept}</p>}
      {lastDir && <p className="wrap-anywhere text-sm">{texts.lastPlace(lastDir)}</p>}
      {locate.error && (
        <p role="alert" className="wrap-anywhere text-balance text-destructive-foreground text-sm">
          {isOther ? texts.otherFolder(name) : texts.folderNotUsable}
        </p>
      )}
    </StatusCard>
  )
}
