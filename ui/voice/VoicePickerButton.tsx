/*
 * Draws a button that opens a dialog for picking voices. Whether it is open is kept here, and the
 * dialog reports its own changes back through the same setter, while picked paths go straight to
 * `onAdd`.
 */
import { Mic } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../kit/controls/Button'
import { VoicePickerDialog } from './VoicePickerDialog'

interface VoicePickerButtonProps {
  onAdd(paths: string[]): void
  className?: string
}

export function VoicePickerButton({ onAdd, className }: VoicePickerButtonProps) {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  // Serves as tooltip and as accessible name, where it takes the place of the visible text.
  const hint = t('mediaPool.fromVoiceHint')
  return (
    <>
      <Button
        variant="ghost"
        className={className}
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
