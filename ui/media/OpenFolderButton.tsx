/*
 * Asks the shell over IPC to open a folder, and turns a rejected call into a toast. Other props
 * are spread after the defaults: a caller can change variant or size, but an onClick of its own
 * would replace the opening.
 */
import { FolderOpen } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { invokeShellOpenFolder } from '../client/ipcClient'
import { Button } from '../kit/controls/Button'
import { useMediaTexts } from './mediaTexts'

/** Shows a folder of the project in the file manager. */
export function OpenFolderButton({
  path,
  ...props
}: ComponentProps<typeof Button> & { path: string }) {
  const { t } = useTranslation()
  const texts = useMediaTexts()
  const open = () => invokeShellOpenFolder(path).catch(() => toast.error(texts.folderNotOpened))
  return (
    <Button variant="outline" size="sm" onClick={open} {...props}>
      <FolderOpen />
      {t('output.openFolder')}
    </Button>
  )
}
