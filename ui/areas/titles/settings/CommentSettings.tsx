/*
 * Lays out the settings of a comment title: picture, position, two sizes, colors and timing. The
 * values shown come straight from config, and the controls written out here report a change as an
 * object with just the field concerned. No draft is held in between, so a control shows its new
 * value only once the parent has passed down a new config.
 */
import { useTranslation } from 'react-i18next'
import { SliderField } from '../../../kit/controls/SliderField'
import { COMMENT_COLORS, type CommentConfig } from '../templates/comment/commentConfig'
import {
  ColorsSection,
  PERCENT,
  PictureSection,
  PositionSection,
  type SettingsProps,
  SettingsSection,
  TimingSection,
} from './sections'

/**
 * The parent has to merge what onChange receives into the config, for the other fields are not
 * sent along. Moving the bubble slider to 0.8, for example, sends only bubbleScale: 0.8, and
 * textScale must survive that. Resetting the colors works the same way: it sends COMMENT_COLORS as
 * the colors and touches neither sizes nor picture.
 */
export function CommentSettings({ config, onChange }: SettingsProps<CommentConfig>) {
  const { t } = useTranslation()
  return (
    <>
      <PictureSection
        picture={config.avatarImage}
        most={256}
        texts={{
          title: t('autoThumbnail.sectionCommentAvatar'),
          hint: t('autoThumbnail.commentAvatarHint'),
          remove: t('autoThumbnail.resetCommentAvatar'),
          own: t('autoThumbnail.commentAvatarCustom'),
          none: t('autoThumbnail.commentAvatarNone'),
        }}
        onChange={(avatarImage) => onChange({ avatarImage })}
      />
      <PositionSection config={config} onChange={onChange} />
      <SettingsSection title={t('autoThumbnail.sectionCommentSize')}>
        <SliderField
          isRow
          label={t('autoThumbnail.fieldCommentBubbleScale')}
          min={0.6}
          max={1.2}
          step={0.05}
          format={PERCENT}
          value={config.bubbleScale}
          onChange={(bubbleScale) => onChange({ bubbleScale })}
        />
        <SliderField
          isRow
          label={t('autoThumbnail.fieldCommentTextScale')}
          min={0.7}
          max={1.6}
          step={0.05}
          format={PERCENT}
          value={config.textScale}
          onChange={(textScale) => onChange({ textScale })}
        />
      </SettingsSection>
      <ColorsSection
        colors={config.colors}
        labels={{
          bubbleBg: t('autoThumbnail.colorCommentBubble'),
          username: t('autoThumbnail.colorCommentUsername'),
          text: t('autoThumbnail.colorCommentText'),
          avatar: t('autoThumbnail.colorCommentAvatar'),
        }}
        onChange={(colors) => onChange({ colors })}
        onReset={() => onChange({ colors: COMMENT_COLORS })}
      />
      <TimingSection config={config} onChange={onChange} />
    </>
  )
}
