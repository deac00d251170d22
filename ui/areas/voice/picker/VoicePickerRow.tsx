/*
 * Draws one voice of the picker: a play button beside a label that holds the kind, a line of text
 * and the checkbox. The play button stays outside the label, so playing doesn't change the choice.
 */
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { baseName } from '../../../kit/format'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { VoiceJobKind } from '../jobs/VoiceJobKind'
import type { VoiceFile } from '../work/voiceJob'

interface VoicePickerRowProps {
  file: VoiceFile
  /** Tells it from the others in the list. */
  name: string
  /**
   * Its tabIndex also goes to the play button, so the two enter and leave the tab order together.
   */
  box: ComponentProps<typeof Checkbox>
}

/** A press anywhere on it but on the button that plays the voice chooses it. */
export function VoicePickerRow({ file, name, box }: VoicePickerRowProps) {
  const { t } = useTranslation()
  const { text, charCount, localPath } = file
  // False for a count of 0, so the line falls through to the file name: without text, 120
  // characters show as a count, but 0 shows a.wav.
  const length = charCount > 0 && t('voice.jobs.charCount', { count: charCount })
  return (
    <li className="flex items-center gap-3 rounded-lg p-2 hover:bg-accent/50">
      <AudioPlayButton
        path={localPath}
        variant="outline"
        size="icon-lg"
        tabIndex={box.tabIndex}
        name={name}
      />
      <Label className="min-w-0 grow select-none gap-3">
        <span className="grid min-w-0 grow gap-1">
          <VoiceJobKind job={file} />
          <CutText className="font-normal text-muted-foreground">
            {text || length || baseName(localPath)}
          </CutText>
        </span>
        <Checkbox {...box} />
      </Label>
    </li>
  )
}
