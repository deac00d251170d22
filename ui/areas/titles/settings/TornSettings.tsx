/*
 * Draws the controls for a torn-paper title: colours, the picture on its band, and a timing
 * section with one more field for the duration of the box. That duration sets the shortest hold,
 * so the two values are kept in step here.
 */
import { useTranslation } from 'react-i18next'
import { tornHoldMinSec } from '../../../../common/titles/tornTitle'
import { SecondsField } from '../panels/fields'
import { TORN_COLORS, type TornConfig } from '../templates/torn/tornConfig'
import { ColorsSection, PictureSection, type SettingsProps, TimingSection } from './sections'

/**
 * A longer box duration raises a hold that has become too short, and both go out in one change.
 * Two calls would each be merged into the same old config, and the second would undo the first. If
 * the new minimum were 7 and the hold 5, the hold would become 7; a hold of 9 would stay.
 */
export function TornSettings({ config, onChange }: SettingsProps<TornConfig>) {
  const { t } = useTranslation()
  const { boxDurationSec, holdSec } = config
  return (
    <>
      <ColorsSection
        colors={config.colors}
        labels={{
          title: t('autoThumbnail.colorTitle'),
          description: t('autoThumbnail.colorDescription'),
          bannerText: t('autoThumbnail.colorBannerText'),
          boxFill: t('autoThumbnail.colorBoxFill'),
          bandFill: t('autoThumbnail.colorBandFill'),
        }}
        onChange={(colors) => onChange({ colors })}
        onReset={() => onChange({ colors: TORN_COLORS, bandFigure: '' })}
      />
      <PictureSection
        picture={config.bandFigure}
        most={1533}
        texts={{
          title: t('autoThumbnail.sectionDecorative'),
          hint: t('autoThumbnail.decorativeHint'),
          remove: t('autoThumbnail.resetDecorative'),
          own: t('autoThumbnail.decorativeCustom'),
          none: t('autoThumbnail.decorativeDefault'),
        }}
        onChange={(bandFigure) => onChange({ bandFigure })}
      />
      <TimingSection config={config} onChange={onChange} holdMin={tornHoldMinSec(boxDurationSec)}>
        <SecondsField
          label={t('autoThumbnail.fieldBoxDuration')}
          min={1}
          max={15}
          value={boxDurationSec}
          onChange={(secs) =>
            onChange({ boxDurationSec: secs, holdSec: Math.max(holdSec, tornHoldMinSec(secs)) })
          }
        />
      </TimingSection>
    </>
  )
}
