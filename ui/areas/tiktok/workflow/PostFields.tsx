/*
 * Joins the caption and the settings form of the chosen account, both of which write straight to
 * its draft. The issue of the account is shown where it can be mended: a caption that is too long
 * below the text, any other handed to the form. Where other accounts with videos differ, a button
 * copies this account's values to them.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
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
  // The id in here is that of an account and hides the id of the text field. Accounts without a
  // draft or without videos drop out, so they cannot bring up the button.
  const others = profiles.flatMap(({ id }) => {
    const other = drafts[id]
    return other && other.videos.length > 0 ? other : []
  })
  // Only the caption and the interval are compared, so a different audience alone does not bring
  // up the button. With "Hi" here and an empty caption there it is offered; the other way round
  // the two differ as well, but the next check holds it back.
  const isDifferent = others.some(
    (other) =>
      other.caption !== caption ||
      other.settings.scheduleIntervalMinutes !== settings.scheduleIntervalMinutes,
  )
  // An empty caption in place of theirs is never what is meant.
  const isForOthers = isDifferent && (caption !== '' || others.every((other) => !other.caption))
  // The box is ticked as soon as one video is declared, even if the setting itself is off. This
  // value is only for display: it goes to the form, and the draft changes when the form reports a
  // change.
  const aiGenerated = settings.aiGenerated || videos.some((video) => isDeclared(settings, video))
  return (
    <>
      <div className="grid gap-2 low:gap-1">
        <div className="flex justify-between gap-2">
          <Label htmlFor={id}>{t('tiktok.uploader.caption')}</Label>
          {isForOthers && (
            <button
              type="button"
              className="focus-ring rounded-sm text-xs underline underline-offset-2"
              onClick={() => {
                // Once the values are copied the accounts may no longer differ and the button
                // goes, so focus moves on to the settings.
                actions.copyToAll(profileId)
                toast.success(t('tiktok.uploader.usedForAll'))
                focusNode('settings')
              }}
            >
              {t('tiktok.uploader.useForAll')}
            </button>
          )}
        </div>
        <Textarea
          id={id}
          rows={2}
          // In a low window two or three lines, so that the button that posts stays in view.
          className="nowheel max-h-[clamp(72px,100cqh-590px,160px)] overflow-y-auto low-canvas:max-h-[52px]"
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
    </>
  )
}
