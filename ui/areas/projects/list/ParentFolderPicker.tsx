/*
 * Lets the user choose the folder in which a project will be made, through the host's own dialog.
 * The chosen path belongs to the caller: it comes in as `parentPath` and changes through `onPick`.
 * The mutation is there for its pending state, which keeps the button busy while the dialog is
 * open.
 */
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { invokeDialogOpen } from '../../../client/ipcClient'
import { CutText } from '../../../kit/content/CutText'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { Hint } from './ProjectNameField'

interface ParentFolderPickerProps {
  /** Empty while none is chosen; undefined while it isn't known yet. */
  parentPath: string | undefined
  onPick(path: string): void
}

export function ParentFolderPicker({ parentPath, onPick }: ParentFolderPickerProps) {
  const { t } = useTranslation()
  // Some systems take a second to show their dialog, and a second press would open another.
  const picking = useMutation({
    mutationFn: () => {
      const title = t('projects.chooseParentPath')
      // Opens at the present choice, if there is one.
      return invokeDialogOpen({ title, directory: true, defaultPath: parentPath })
    },
    onSuccess: (picked) => {
      // Anything but a single path leaves the earlier choice as it was.
      if (typeof picked === 'string') onPick(picked)
    },
  })
  // Undefined shows the spinner, an empty string the hint that a folder is required, and a path
  // shows itself. The spinner fades in after 300 ms, so a quick answer doesn't make it flash.
  return (
    <div className="grid grid-cols-1 gap-2">
      <span className="font-medium text-sm">{t('projects.parentPath')}</span>
      <div className="flex items-center gap-3">
        <Button variant="outline" loading={picking.isPending} onClick={() => picking.mutate()}>
          {t(parentPath ? 'projects.changeParentPath' : 'projects.chooseParentPath')}
        </Button>
        {parentPath === undefined && (
          <Spinner className="size-4 transition-opacity delay-300 starting:opacity-0" />
        )}
        {parentPath && <CutText className="text-muted-foreground text-sm">{parentPath}</CutText>}
      </div>
      {parentPath === '' && <Hint>{t('projects.parentPathRequired')}</Hint>}
    </div>
  )
}
