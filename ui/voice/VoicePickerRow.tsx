/*
 * Shows one voice file as a list row that can be played and selected. Playback state comes from
 * the audio hook for the file's path, while selection belongs to the parent and only passes
 * through here.
 */
import { Brush, Mic, Play, Square } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../kit/content/CutText'
import { Badge } from '../kit/controls/Badge'
import { Button } from '../kit/controls/Button'
import { Checkbox } from '../kit/controls/Checkbox'
import { Label } from '../kit/controls/Label'
import { useLocalAudio } from '../media/useLocalAudio'
import type { VoiceFile } from './voiceJobs'

interface VoicePickerRowProps {
  file: VoiceFile
  selected: boolean
  /**
   * Carries no new value, so the parent has to flip its own `selected`.
   */
  onToggle(): void
}

export function VoicePickerRow({ file, selected, onToggle }: VoicePickerRowProps) {
  const { t } = useTranslation()
  const { playing, toggle } = useLocalAudio(file.localPath)
  // Ties the play button to the text beside it, since its label is the same in each row.
  const name = useId()
  // Any kind other than `clone` gets the brush and the design label.
  const isClone = file.kind === 'clone'
  // The play button stays outside the label, so that playing doesn't also toggle the checkbox. A
  // file with empty text and a `charCount` of 120 shows the translated count of 120 instead.
  return (
    <li className="flex items-center gap-3 rounded-lg p-2 hover:bg-accent/50">
      <Button
        variant="outline"
        size="icon-lg"
        aria-label={playing ? t('voice.jobs.stop') : t('voice.jobs.play')}
        aria-describedby={name}
        onClick={toggle}
      >
        {playing ? <Square /> : <Play />}
      </Button>
      <Label className="min-w-0 grow gap-3">
        <span id={name} className="grid min-w-0 grow gap-1">
          <span className="flex items-center gap-1.5 [&>svg]:size-4">
            {isClone ? <Mic /> : <Brush />}
            {isClone ? t('voice.jobs.cloneLabel') : t('voice.jobs.designLabel')}
            {file.section && (
              <Badge variant="secondary" size="sm">
                {t(`sections.${file.section}.label`)}
              </Badge>
            )}
          </span>
          <CutText className="font-normal text-muted-foreground">
            {file.text || t('voice.jobs.charCount', { count: file.charCount })}
          </CutText>
        </span>
        <Checkbox checked={selected} onCheckedChange={onToggle} />
      </Label>
    </li>
  )
}
