/*
 * Lists the project's downloaded voices with a checkbox each and hands the paths of the chosen
 * ones to onAdd. The hook for chosen rows holds the choice, and the rows and the footer button
 * both draw on it.
 */
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { GrowingRows } from '../../../kit/content/GrowingRows'
import { Button } from '../../../kit/controls/Button'
import { DialogFooter, DialogPanel } from '../../../kit/overlays/Dialog'
import { useChosenRows } from '../../../kit/useChosenRows'
import { useOpenProject } from '../../../project/activeProject'
import { voiceJobNames } from '../form/voiceTexts'
import { useFinishedVoiceFiles } from '../work/voiceJobs'
import { VoicePickerEmpty } from './VoicePickerEmpty'
import { VoicePickerRow } from './VoicePickerRow'

export function VoicePickerList({ onAdd }: { onAdd(paths: string[]): void }) {
  const { t } = useTranslation()
  const files = useFinishedVoiceFiles(useOpenProject().id)
  // Matched to the files by index, so both lists must keep the same order and length.
  const names = voiceJobNames(files, t)
  // The local path serves as the id of a row, which is why taken can go to onAdd as it is.
  const { taken, isAll, boxOf, onKeyDown } = useChosenRows(
    files.map(({ localPath }) => ({ id: localPath, takenBy: 'all' })),
  )
  // Stands below the hooks, since React needs the same ones in every render.
  if (files.length === 0) return <VoicePickerEmpty />

  return (
    <>
      <DialogPanel onKeyDown={onKeyDown}>
        <ul className="-mx-2 grid gap-1">
          <GrowingRows rows={files} end="li">
            {(file, index) => (
              <VoicePickerRow
                key={file.id}
                file={file}
                name={names[index] ?? ''}
                box={boxOf(file.localPath)}
              />
            )}
          </GrowingRows>
        </ul>
      </DialogPanel>
      <DialogFooter>
        <Button onClick={() => onAdd(taken)}>
          <Plus />
          {t(isAll ? 'voicePicker.addAll' : 'voicePicker.addCount', { count: taken.length })}
        </Button>
      </DialogFooter>
    </>
  )
}
