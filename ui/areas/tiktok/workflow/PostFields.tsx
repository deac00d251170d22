import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { Button } from '../../../kit/controls/Button'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { isDeclared } from '../work/composeDraft'
import { useTikTokWork } from '../work/tiktokWork'
import { AiSpeechNote } from './AiSpeechNote'
import { OutlookLine } from './OutlookLine'
import { PostSettingsForm } from './PostSettingsForm'
import { useActiveDraft } from './useActiveDraft'

/** What the videos of the chosen account say, and how they are posted. */
export function PostFields() {
  const { t } = useTranslation()
  const id = useId()
  const { actions, tabIssues, profiles, drafts } = useTikTokWork()
  const { profileId, caption, settings, videos } = useActiveDraft()
  const issue = tabIssues[profileId]
  const isTooLong = issue === 'captionTooLong'
  const isOthersToo = profiles.some(({ id }) => {
    const other = drafts[id]
    return (
      other &&
      other.videos.length > 0 &&
      (other.caption !== caption ||
        other.settings.scheduleIntervalMinutes !== settings.scheduleIntervalMinutes)
    )
  })
  const aiGenerated = settings.aiGenerated || videos.some((video) => isDeclared(settings, video))
  return (
    <>
      <div className="grid gap-2">
        <Label htmlFor={id}>{t('tiktok.uploader.caption')}</Label>
        <Textarea
          id={id}
          className="max-h-40 nowheel overflow-y-auto"
          placeholder={t('tiktok.uploader.captionPlaceholder')}
          aria-invalid={isTooLong || undefined}
          value={caption}
          onChange={({ currentTarget }) => actions.setCaption(profileId, currentTarget.value)}
        />
        {isTooLong && (
          <p role="alert" className="text-destructive-foreground text-sm">
            {t('tiktok.uploader.disabled.captionTooLong')}
          </p>
        )}
      </div>
      <PostSettingsForm
        settings={{ ...settings, aiGenerated }}
        problem={issue && !isTooLong ? t(`tiktok.uploader.disabled.${issue}`) : null}
        outlook={<OutlookLine />}
        onChange={(changes) => actions.setSettings(profileId, changes)}
      >
        <AiSpeechNote />
      </PostSettingsForm>
      {isOthersToo && (
        <Button
          variant="outline"
          size="sm"
          className="h-auto whitespace-normal py-1.5"
          onClick={() => {
            actions.copyToAll(profileId)
            toast.success(t('tiktok.uploader.usedForAll'))
          }}
        >
          {t('tiktok.uploader.useForAll')}
        </Button>
      )}
    </>
  )
}
