/*
 * Draws a tile that opens the dialog for choosing finished voices. The open state lives here and
 * its setter goes to the dialog, so the tile opens it and the dialog can close itself; the chosen
 * paths pass from the dialog straight to onAdd.
 */
import { Mic } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { ADD_TILE_CLASS } from '../../media/AddMediaButton'
import { VoicePickerDialog } from './VoicePickerDialog'

interface VoicePickerButtonProps {
  /** Of the pool. */
  name: string
  onAdd(paths: string[]): void
}

/** A tile for a pool. */
export function VoicePickerButton({ name, onAdd }: VoicePickerButtonProps) {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  // Serves as the tooltip, and with the pool's name as the label, so that a screen reader can tell
  // the tiles of several pools apart.
  const hint = t('mediaPool.fromVoiceHint')
  return (
    <>
      <Button
        variant="ghost"
        className={ADD_TILE_CLASS}
        title={hint}
        aria-label={`${hint}: ${name}`}
        onClick={() => setOpen(true)}
      >
        <Mic />
        {t('mediaPool.fromVoice')}
      </Button>
      <VoicePickerDialog open={isOpen} onOpenChange={setOpen} onAdd={onAdd} />
    </>
  )
}
