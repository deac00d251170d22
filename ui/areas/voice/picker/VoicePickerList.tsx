import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { GrowingRows } from '../../../kit/content/GrowingRows'
import { Button } from '../../../kit/controls/Button'
import { DialogFooter, DialogPanel } from '../../../kit/overlays/Dialog'
import { useOpenProject } from '../../../project/activeProject'
import { useFinishedVoiceFiles } from '../work/voiceJobs'
import { VoicePickerEmpty } from './VoicePickerEmpty'
import { VoicePickerRow } from './VoicePickerRow'

export function VoicePickerList({ onAdd }: { onAdd(paths: string[]): void }) {
  const { t } = useTranslation()
  const files = useFinishedVoiceFiles(useOpenProject().id)
  const [selected, setSelected] = useState<string[]>([])
  if (files.length === 0) return <VoicePickerEmpty />

  const toggle = (path: string) =>
    setSelected((paths) =>
      paths.includes(path) ? paths.filter((other) => other !== path) : [...paths, path],
    )
  const chosen = files.map(({ localPath }) => localPath).filter((path) => selected.includes(path))
  return (
    <>
      <DialogPanel>
        <ul className="-mx-2 grid gap-1">
          <GrowingRows rows={files} end="li">
            {(file) => (
              <VoicePickerRow
                key={file.id}
                file={file}
                selected={selected.includes(file.localPath)}
                onToggle={() => toggle(file.localPath)}
              />
            )}
          </GrowingRows>
        </ul>
      </DialogPanel>
      <DialogFooter>
        <Button disabled={chosen.length === 0} onClick={() => onAdd(chosen)}>
          <Plus />
          {chosen.length === 0
            ? t('voicePicker.add')
            : t('voicePicker.addCount', { count: chosen.length })}
        </Button>
      </DialogFooter>
    </>
  )
}
