import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { VoiceJobKind } from '../jobs/VoiceJobKind'
import type { VoiceFile } from '../work/voiceJob'

interface VoicePickerRowProps {
  file: VoiceFile
  selected: boolean
  onToggle(): void
}

export function VoicePickerRow({ file, selected, onToggle }: VoicePickerRowProps) {
  const { t } = useTranslation()
  const name = useId()
  return (
    <li className="flex items-center gap-3 rounded-lg p-2 hover:bg-accent/50">
      <AudioPlayButton
        path={file.localPath}
        variant="outline"
        size="icon-lg"
        aria-describedby={name}
      />
      <Label className="min-w-0 grow gap-3">
        <span id={name} className="grid min-w-0 grow gap-1">
          <VoiceJobKind job={file} />
          <CutText className="font-normal text-muted-foreground">
            {file.text || t('voice.jobs.charCount', { count: file.charCount })}
          </CutText>
        </span>
        <Checkbox checked={selected} onCheckedChange={onToggle} />
      </Label>
    </li>
  )
}
