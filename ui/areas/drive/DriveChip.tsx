/*
 * Two notices read the same list of a project's files that still lack a copy, and at most one of
 * them shows. An empty list brings up the badge, and a list with files brings up their counts and
 * a button that has them backed up. A list that isn't known shows neither. Both pass the trial
 * context to their texts, which then take their trial form.
 */
import { useAtom } from '@xstate/store-react'
import { CloudUpload } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../kit/content/CutText'
import { Badge } from '../../kit/controls/Badge'
import { Button } from '../../kit/controls/Button'
import { useDriveTrial } from './driveHooks'
import { autoBackupFiles } from './work/autoBackup'
import { isActive, uploadQueue } from './work/uploadQueue'
import { useProjectBackup } from './work/useProjectBackup'

interface OfProject {
  projectId: string
}

/** Says that the project is in Google Drive, and that new files go there by themselves. */
export function DriveChip({ projectId }: OfProject) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  // A missing list gives `undefined`, which is not 0 either, so the badge waits for a list that is
  // known to be empty.
  if (useProjectBackup(projectId)?.length !== 0) return null
  return (
    <Badge
      variant={trial.context ? 'info' : 'success'}
      size="sm"
      title={trial.context && t('drive.standIn')}
      className="min-w-0 shrink"
    >
      <CutText>{t('drive.chipBackedUp', trial)}</CutText>
    </Badge>
  )
}

/** Says that only new files go there, and has the others copied where the user wants it. */
export function DriveOnlyHere({ projectId }: OfProject) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  // Looks at the whole queue, so an active upload of another project disables the button too. The
  // selector yields a boolean, so progress within the queue causes no render by itself.
  const isBackingUp = useAtom(uploadQueue, (queue) => queue.some(isActive))
  const files = useProjectBackup(projectId) ?? []
  if (files.length === 0) return null
  const kinds = [
    { type: 'video', key: 'counted.video' },
    { type: 'audio', key: 'counted.voiceover' },
  ] as const
  // A kind without files adds no entry, so two videos and no audio read as the videos alone, with
  // no stray comma.
  const counts = kinds.flatMap(({ type, key }) => {
    const count = files.filter(({ file_type }) => file_type === type).length
    return count > 0 ? t(key, { count }) : []
  })
  return (
    <div className="grid gap-1.5 px-2 pt-1.5 text-muted-foreground text-xs">
      {t('drive.onlyHere', { files: counts.join(', '), ...trial })}
      <Button
        variant="outline"
        size="xs"
        disabled={isBackingUp}
        onClick={() => autoBackupFiles(files.map(({ path }) => path))}
      >
        <CloudUpload />
        {t('drive.saveToDrive', trial)}
      </Button>
    </div>
  )
}
