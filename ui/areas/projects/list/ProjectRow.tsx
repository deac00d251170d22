/*
 * Draws one project of the list: a button that opens it, the time of its last update, the counts
 * of its videos and voices, and a menu for renaming and removing it. The row itself holds only
 * which of its dialogs is open; the project, its stats and whether it is opening come from the
 * table. The dialogs change the project through the shared machine, so the row shows a new name
 * once the list hands it one.
 */
import { Ellipsis, Folder, Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  type ProjectMeta,
  type ProjectStats,
  VIDEOS_DIR,
  VOICES_DIR,
} from '../../../../common/projects'
import { CutText } from '../../../kit/content/CutText'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { formatTimeAgo } from '../../../kit/formatTimeAgo'
import { Menu, MenuItem, MenuPopup, MenuTrigger } from '../../../kit/overlays/Menu'
import { MadeCount } from './MadeCount'
import { DeleteProjectDialog, RenameProjectDialog } from './ProjectDialogs'
import { useProjectsTexts } from './projectsTexts'

interface ProjectRowProps {
  project: ProjectMeta
  /**
   * Undefined when there are no stats for this project, as before they are loaded; the counts then
   * read 0 and the badge for a missing folder does not show.
   */
  stats?: ProjectStats
  /**
   * Turns the folder icon into a spinner and marks the button as busy, but disables nothing: the
   * menu stays usable, so a project can be renamed while it opens.
   */
  isOpening: boolean
  onOpen(): void
}

export function ProjectRow({ project, stats, isOpening, onOpen }: ProjectRowProps) {
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  // One value for both dialogs, so that at most one of them is open; null means neither.
  const [dialog, setDialog] = useState<'rename' | 'delete' | null>(null)
  const close = () => setDialog(null)
  const Icon = isOpening ? Spinner : Folder
  return (
    <TableRow>
      {/* As wide as the others leave it, however long the name is. */}
      <TableCell className="w-full max-w-0 py-1.5">
        <Button
          variant="ghost"
          className="w-full justify-start"
          aria-busy={isOpening}
          onClick={onOpen}
        >
          <Icon />
          <CutText>{project.name}</CutText>
          {stats?.isMissing && <Badge variant="warning">{texts.notFound}</Badge>}
        </Button>
      </TableCell>
      <TableCell className="@max-xl:hidden text-muted-foreground">
        {formatTimeAgo(project.updatedAt)}
      </TableCell>
      <TableCell className="py-1.5 text-end tabular-nums">
        <MadeCount
          project={project}
          count={stats?.videos ?? 0}
          folder={VIDEOS_DIR}
          label={texts.openVideos}
        />
      </TableCell>
      <TableCell className="py-1.5 text-end tabular-nums">
        <MadeCount
          project={project}
          count={stats?.voices ?? 0}
          folder={VOICES_DIR}
          label={texts.openVoices}
        />
      </TableCell>
      <TableCell className="py-1.5 text-end">
        <Menu>
          <MenuTrigger
            render={
              <Button
                variant="ghost"
                size="icon"
                aria-label={`${t('projects.colActions')}: ${project.name}`}
              />
            }
          >
            <Ellipsis />
          </MenuTrigger>
          <MenuPopup align="end">
            <MenuItem onClick={() => setDialog('rename')}>
              <Pencil />
              {t('projects.rename')}
            </MenuItem>
            <MenuItem variant="destructive" onClick={() => setDialog('delete')}>
              <Trash2 />
              {t('projects.delete')}
            </MenuItem>
          </MenuPopup>
        </Menu>
        <RenameProjectDialog project={project} open={dialog === 'rename'} onClose={close} />
        <DeleteProjectDialog project={project} open={dialog === 'delete'} onClose={close} />
      </TableCell>
    </TableRow>
  )
}
