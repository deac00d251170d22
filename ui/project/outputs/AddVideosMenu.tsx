import { Film, HardDriveDownload } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AddMenu } from '../../kit/canvas/AddMenu'
import { focusNode } from '../../kit/canvas/useLeadToStep'
import { MenuItem } from '../../kit/overlays/Menu'
import { pickMediaFiles } from '../../media/mediaFiles'
import { useOpenProject } from '../activeProject'
import { GeneratedVideoPicker } from './GeneratedVideoPicker'
import type { GeneratedVideosProps } from './GeneratedVideos'

interface AddVideosMenuProps extends Pick<GeneratedVideosProps, 'noteOf'> {
  paths: string[]
  /** It takes no more videos for now. */
  isClosed: boolean
  /** The other workflows whose videos it offers. */
  sources: NonNullable<GeneratedVideosProps['sources']>
  driveImport: { progress: unknown; start(): void }
  onAdd(paths: string[]): void
  /** For videos of other workflows, where these are added otherwise. */
  onPick?(paths: string[]): void
  clear: {
    /** What the user loses besides the list. */
    loss?: string
    disabled?: boolean
    onClear(): void
  }
}

/** For the step `videos`: adds files of this computer or from other places, and removes all of them. */
export function AddVideosMenu(props: AddVideosMenuProps) {
  const { paths, isClosed, sources, driveImport, noteOf, onAdd, onPick = onAdd, clear } = props
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const [isPicking, setPicking] = useState(false)
  const isImporting = driveImport.progress !== null
  return (
    <>
      <AddMenu
        label={t('workflow.addVideo')}
        onAdd={async () => onAdd(await pickMediaFiles('video'))}
        isFull={isClosed}
        isWaiting={isImporting}
        clear={{
          ...clear,
          title: t('workflow.clearTitleVideo'),
          count: paths.length,
          onClear() {
            clear.onClear()
            setTimeout(() => focusNode('videos')) // once the dialog has gone
          },
        }}
      >
        <MenuItem disabled={isClosed || isImporting} onClick={driveImport.start}>
          <HardDriveDownload />
          {t('workflow.addFromDrive')}
        </MenuItem>
        <MenuItem disabled={isClosed} onClick={() => setPicking(true)}>
          <Film />
          {t('workflowOutputs.menu')}
        </MenuItem>
      </AddMenu>
      <GeneratedVideoPicker
        projectDir={dir}
        sources={sources}
        addedPaths={paths}
        noteOf={noteOf}
        onAdd={onPick}
        open={isPicking}
        onOpenChange={setPicking}
      />
    </>
  )
}
