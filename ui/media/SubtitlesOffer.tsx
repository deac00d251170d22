import { useTranslation } from 'react-i18next'
import { ModelOffer } from './ModelOffer'

/** In place of what writes subtitles, while nobody here knows words. */
export function SubtitlesOffer({ onReady }: { onReady(): void }) {
  const { t } = useTranslation()
  const unusable = `${t('speech.unusable')}. ${t('speech.unusableHelp')}`
  return (
    <ModelOffer
      model="speechVi"
      action={t('speech.getSubtitles')}
      unusable={unusable}
      onReady={onReady}
    >
      {t('speech.forSubtitles')}
    </ModelOffer>
  )
}
