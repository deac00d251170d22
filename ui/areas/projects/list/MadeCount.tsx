import { toast } from 'sonner'
import type { ProjectMeta } from '../../../../common/projects'
import { invokeGetProjectDir, invokeShellOpenFolder, joinHostPath } from '../../../client/ipcClient'
import { Button } from '../../../kit/controls/Button'
import { useMediaTexts } from '../../../media/mediaTexts'

interface MadeCountProps {
  project: ProjectMeta
  count: number
  /** The folder of the project in which they are. */
  folder: string
  /** Says that it opens the folder. */
  label: string
}

/** How much a project has made of something; leads to the files. */
export function MadeCount({ project, count, folder, label }: MadeCountProps) {
  const texts = useMediaTexts()
  if (count === 0) return count
  const open = async () =>
    invokeShellOpenFolder(joinHostPath(await invokeGetProjectDir(project.id), folder))
  return (
    <Button
      variant="link"
      size="sm"
      className="-me-2.5 tabular-nums underline"
      title={label}
      aria-label={`${label}: ${project.name}, ${count}`}
      onClick={() => open().catch(() => toast.error(texts.folderNotOpened))}
    >
      {count}
    </Button>
  )
}
