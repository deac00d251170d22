/*
 * Shows the import menu of the library, with two more items that open pickers for generated videos
 * and for voices. Files from this computer go through `onPick`, those from Drive through
 * `addImports`, and those from either picker through `addMadeFiles` with the project's directory.
 * The progress line and both dialogs are rendered beside the menu and not within it, so they don't
 * depend on its being open.
 */
import { Film, Mic, Upload } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { inBackground } from '../../../client/logging'
import { isSameList } from '../../../kit/isSameList'
import { MenuItem } from '../../../kit/overlays/Menu'
import { AddMenu } from '../../../media/AddMenu'
import { useOpenProject } from '../../../project/activeProject'
import { GeneratedVideoPicker } from '../../../project/outputs/GeneratedVideoPicker'
import { DriveImportLine } from '../../drive/DriveImportLine'
import { useProjectDriveImport } from '../../drive/useProjectDriveImport'
import { VoicePickerDialog } from '../../voice/VoicePickerDialog'
import { libraryOf } from '../document/editorDocument'
import { useEditorDocument } from '../work/editorWork'
import { addImports, addMadeFiles } from './addFiles'

const OTHER_WORKFLOWS = ['batch', 'edited', 'titled', 'downloaded'] as const

/** Fills the library from this computer, from Google Drive, and with what the project's other tools have made. */
export function AddFilesMenu({ onPick }: { onPick(): void }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  // One state for both dialogs, so they can't be open at the same time; null means that neither
  // is.
  const [picker, setPicker] = useState<'videos' | 'voices' | null>(null)
  // The same object goes to the menu and to the line below it, so what is started in one is
  // reported by the other.
  const driveImport = useProjectDriveImport('media', 'editor files', addImports)
  const add = (paths: string[]) => inBackground(addMadeFiles(dir, paths))
  // Whatever change a dialog reports closes it, as opening is left to the menu items alone.
  const close = () => setPicker(null)
  return (
    <>
      <div className="flex gap-1.5">
        <AddMenu
          label={t('videoEditor.media.import')}
          icon={Upload}
          driveImport={driveImport}
          onPick={onPick}
        >
          <MenuItem onClick={() => setPicker('videos')}>
            <Film />
            {t('workflowOutputs.menu')}
          </MenuItem>
          <MenuItem onClick={() => setPicker('voices')}>
            <Mic />
            {t('workflow.addFromVoice')}
          </MenuItem>
        </AddMenu>
      </div>
      <DriveImportLine {...driveImport} className="basis-full not-empty:mt-1.5" />
      <MadeVideos open={picker === 'videos'} onOpenChange={close} onAdd={add} />
      <VoicePickerDialog open={picker === 'voices'} onOpenChange={close} onAdd={add} />
    </>
  )
}

interface MadeVideosProps {
  open: boolean
  onOpenChange(): void
  onAdd(paths: string[]): void
}

function MadeVideos(props: MadeVideosProps) {
  const { dir } = useOpenProject()
  // The selector builds a new array each time it runs, so `isSameList` compares the contents and
  // spares a render when the paths are the same. Assets without a path still give a string, as the
  // picker is handed a plain list of strings.
  const paths = useEditorDocument(
    (document) => libraryOf(document).map(({ filePath }) => filePath ?? ''),
    isSameList,
  )
  return (
    <GeneratedVideoPicker
      projectDir={dir}
      sources={OTHER_WORKFLOWS}
      addedPaths={paths}
      {...props}
    />
  )
}
