import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { isDeclared } from '../work/composeDraft'
import { useTikTokWork } from '../work/tiktokWork'
import { AiSpeechNote } from './AiSpeechNote'
import { PostSettingsForm } from './PostSettingsForm'
import { useActiveDraft } from './useActiveDraft'

/** What the videos of the chosen account say, and how they are posted. */
export function PostFields() {
  const { t } = useTranslation()
  const id = useId()
  const { actions, tabIssues } = useTikTokWork()
  const { profileId, caption, settings, videos } = useActiveDraft()
  const issue = tabIssues[profileId]
  const aiGenerated = settings.aiGenerated || videos.some((video) => isDeclared(settings, video))
  return (
    <>
      <div className="grid gap-2">
        <Label htmlFor={id}>{t('tiktok.uploader.caption')}</Label>
        <Textarea
          id={id}
          className="max-h-40 nowheel overflow-y-auto"
          placeholder={t('tiktok.uploader.captionPlaceholder')}
          value={caption}
          onChange={({ currentTarget }) => actions.setCaption(profileId, currentTarget.value)}
        />
      </div>
      <PostSettingsForm
        settings={{ ...settings, aiGenerated }}
        problem={issue ? t(`tiktok.uploader.disabled.${issue}`) : null}
        onChange={(changes) => actions.setSettings(profileId, changes)}
      >
        <AiSpeechNote />
      </PostSettingsForm>
    </>
  )
}
