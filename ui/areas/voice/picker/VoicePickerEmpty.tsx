/*
 * Tells the user that there is no voice to pick yet. Whether the application has the route of the
 * voice tool decides both the text and the button, so the user isn't sent to a screen that doesn't
 * exist.
 */
import { Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useTexts } from '../../../i18n/useTexts'
import { Button } from '../../../kit/controls/Button'
import { Link } from '../../../kit/Link'
import { useHasRoute } from '../../../kit/layout/useHasRoute'
import { DialogNotice, DialogPanel } from '../../../kit/overlays/Dialog'

const WITHOUT_TOOL = {
  vi: 'Phiên bản này chưa tạo được giọng đọc AI. Bạn vẫn có thể thêm file audio có sẵn trên máy.',
  en: "This version can't make AI voices yet. You can still add audio files from this device.",
}

/**
 * Both the check and the link use this pattern, so they can't come to differ.
 */
const VOICE_TOOL = '/projects/$projectId/voice-workflow'

export function VoicePickerEmpty() {
  const { t } = useTranslation()
  const withoutTool = useTexts(WITHOUT_TOOL)
  // The hook gives back a function, which is then asked about this one route.
  const hasTool = useHasRoute()(VOICE_TOOL)
  return (
    <DialogPanel>
      <DialogNotice>
        {hasTool ? t('voicePicker.empty') : withoutTool}
        {hasTool && (
          <Button variant="outline" size="sm" render={<Link to={VOICE_TOOL} />}>
            <Mic />
            {t('tools.voiceGenerator.name')}
          </Button>
        )}
      </DialogNotice>
    </DialogPanel>
  )
}
