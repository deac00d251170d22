/*
 * Shows the card in which the posts of one profile are prepared: the choice of profile, its videos
 * and the settings of the post. The active draft gives the id of the profile and its videos, and
 * the profile itself is looked up by that id in the TikTok work state. The chips and the post
 * fields get no props from here, so they find out for themselves what they are to show.
 */
import type { CSSProperties } from 'react'
import { useTranslation } from 'react-i18next'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from '../../../../common/tiktok'
import { STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { Card, CardDescription, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'
import { useTikTokWork } from '../work/tiktokWork'
import { AddTikTokVideos } from '../workflow/AddTikTokVideos'
import { PostFields } from '../workflow/PostFields'
import { TikTokAccountRow } from '../workflow/TikTokAccountRow'
import { TikTokProfileChips } from '../workflow/TikTokProfileChips'
import { TikTokVideoCard, useAddVideos } from '../workflow/TikTokVideoCard'
import { useActiveDraft } from '../workflow/useActiveDraft'

/** What one account at a time is to post, and how. */
export function UploaderContentCard() {
  const { t } = useTranslation()
  const { profiles } = useTikTokWork()
  const { profileId, videos } = useActiveDraft()
  // Called here and not in the children, so that the add button in the heading and the video list
  // below it work with the same value.
  const adding = useAddVideos()
  // Undefined where no profile has the id of the draft: with profiles A and B and a draft for C,
  // the account row is left out while the rest of the card still renders.
  const profile = profiles.find(({ id }) => id === profileId)
  return (
    <Card>
      <CardHeader>
        <CardTitle>
          <h2>{t('tiktok.uploader.sectionContent')}</h2>
        </CardTitle>
        <CardDescription>
          {t('tiktok.uploader.batchLimit', { total: MAX_POSTS_PER_PROFILE_PER_DAY })}
        </CardDescription>
      </CardHeader>
      <CardPanel
        className="grid grid-cols-1 gap-6"
        style={{ '--node-color': STEP_COLOR } as CSSProperties}
      >
        <section className="grid gap-2">
          <h3 className="font-medium text-sm">{t('tiktok.uploader.profiles')}</h3>
          <TikTokProfileChips />
          {profile && (
            <ul>
              <TikTokAccountRow profile={profile} />
            </ul>
          )}
        </section>
        <section className="grid grid-cols-1 gap-2">
          <div className="flex items-center justify-between gap-2">
            <h3 className="font-medium text-sm">
              {t('tiktok.uploader.videos')} ({videos.length})
            </h3>
            <div className="flex shrink-0">
              <AddTikTokVideos {...adding} />
            </div>
          </div>
          <TikTokVideoCard adding={adding} className="h-[448px]" />
        </section>
        <section className="grid gap-4 border-t pt-6">
          <h3 className="font-medium">{t('tiktok.uploader.sectionSettings')}</h3>
          <PostFields />
        </section>
      </CardPanel>
    </Card>
  )
}
