/*
 * Draws the controls for a news title: where it stands, its four colours and its timing. All
 * changes go to `onChange` as partial configs.
 */
import { useTranslation } from 'react-i18next'
import { NEWS_COLORS, type NewsConfig } from '../templates/news/newsConfig'
import { ColorsSection, PositionSection, type SettingsProps, TimingSection } from './sections'

/**
 * The reset gives back the colours alone; position and timing stay as the user set them.
 */
export function NewsSettings({ config, onChange }: SettingsProps<NewsConfig>) {
  const { t } = useTranslation()
  return (
    <>
      <PositionSection config={config} onChange={onChange} />
      <ColorsSection
        colors={config.colors}
        labels={{
          tagText: t('autoThumbnail.colorNewsTagText'),
          tagBg: t('autoThumbnail.colorNewsTagBg'),
          headlineText: t('autoThumbnail.colorNewsHeadlineText'),
          headlineBg: t('autoThumbnail.colorNewsHeadlineBg'),
        }}
        onChange={(colors) => onChange({ colors })}
        onReset={() => onChange({ colors: NEWS_COLORS })}
      />
      <TimingSection config={config} onChange={onChange} />
    </>
  )
}
