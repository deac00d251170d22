/*
 * Fills the voice picker when it has nothing to list. If the application has the route of the
 * voice tool, it shows a translated message and a button that leads there; otherwise it shows a
 * built-in text and no button.
 */
import { Link } from '@tanstack/react-router'
import { Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useActiveProject } from '../app/activeProject'
import { Button } from '../kit/controls/Button'
import { useHasRoute } from '../kit/layout/useHasRoute'
import { DialogPanel } from '../kit/overlays/Dialog'

/**
 * Only the exact code `en` picks the English text; any other language gets the Vietnamese one.
 */
const WITHOUT_TOOL = {
  vi: 'Phiên bản này chưa tạo được giọng đọc AI. Bạn vẫn có thể thêm file audio có sẵn trên máy.',
  en: "This version can't make AI voices yet. You can still add audio files from this device.",
}

/**
 * One pattern for both the route check and the link, so they can't drift apart; `params` fills in
 * `$projectId`.
 */
const VOICE_TOOL = '/projects/$projectId/voice-workflow'

export function VoicePickerEmpty() {
  const { t, i18n } = useTranslation()
  const projectId = useActiveProject()?.id
  const hasTool = useHasRoute()(VOICE_TOOL)
  return (
    <DialogPanel className="grid justify-items-center gap-4 py-8 text-center text-sm">
      <p className="text-balance text-muted-foreground">
        {hasTool ? t('voicePicker.empty') : WITHOUT_TOOL[i18n.language === 'en' ? 'en' : 'vi']}
      </p>
      {hasTool && (
        <Button
          variant="outline"
          size="sm"
          render={<Link to={VOICE_TOOL} params={{ projectId }} />}
        >
          <Mic />
          {t('tools.voiceGenerator.name')}
        </Button>
      )}
    </DialogPanel>
  )
}
