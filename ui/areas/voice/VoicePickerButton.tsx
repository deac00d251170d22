import { Mic } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { ADD_TILE_CLASS } from '../../media/AddMediaButton'
import { VoicePickerDialog } from './VoicePickerDialog'

/** A tile for a pool. */
export function VoicePickerButton({ onAdd }: { onAdd(paths: string[]): void }) {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  const hint = t('mediaPool.fromVoiceHint')
  return (
    <>
      <Button
        variant="ghost"
        className={ADD_TILE_CLASS}
        title={hint}
        aria-label={hint}
        onClick={() => setOpen(true)}
      >
        <Mic />
        {t('mediaPool.fromVoice')}
      </Button>
      <VoicePickerDialog open={isOpen} onOpenChange={setOpen} onAdd={onAdd} />
    </>
  )
}
