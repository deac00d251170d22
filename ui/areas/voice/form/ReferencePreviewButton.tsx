import { Play, Square } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { useLocalAudio } from '../../../media/useLocalAudio'

/** Plays the part of a recording that the voice is taken from. */
export function ReferencePreviewButton({ path }: { path: string }) {
  const { t } = useTranslation()
  const { playing, toggle } = useLocalAudio(path)
  return (
    <Button variant="outline" size="sm" onClick={toggle}>
      {playing ? <Square /> : <Play />}
      {t(playing ? 'voice.clone.previewStop' : 'voice.clone.previewPlay')}
    </Button>
  )
}
