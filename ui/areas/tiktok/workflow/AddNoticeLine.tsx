/*
 * Turns the notice of the last adding into one line of text, followed by buttons that act on it.
 * The notice is shared state and carries the account it belongs to, so it shows only while that
 * account is the chosen one. Each count above zero adds a sentence, and moved videos also bring a
 * button that takes the move back.
 */
import { useTranslation } from 'react-i18next'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { MOST_VIDEOS } from '../work/composeDraft'
import { showPosts } from '../work/showPosts'
import { findProfile, profileDisplayName } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'
import { useAccountName } from './useAccountName'
import { useActiveDraft } from './useActiveDraft'

/** Says which of the videos that were last added to the chosen account were left out. */
export function AddNoticeLine() {
  const { t } = useTranslation()
  const { notice, profiles, actions } = useTikTokWork()
  const { profileId } = useActiveDraft()
  const nameOf = useAccountName()
  // Without a notice the left side is undefined, which matches no account id, so this check covers
  // both cases.
  if (notice?.profileId !== profileId) return null
  const { taken, waiting, posted, postedBy, tooMany, moved } = notice
  // Going through the accounts names each one once, however many videos came from it: three videos
  // moved from two accounts give a count of 3 and two names.
  const from = profiles.filter(({ id }) => moved.some((video) => video.from === id))
  const texts = [
    taken > 0 && t('tiktok.uploader.videoTaken', { count: taken }),
    waiting > 0 && t('tiktok.uploader.videoWaiting', { count: waiting }),
    posted > 0 &&
      t('tiktok.uploader.videoPosted', { count: posted, names: postedBy.map(nameOf).join(', ') }),
    tooMany > 0 && t('tiktok.uploader.tooMany', { count: tooMany, most: MOST_VIDEOS }),
    moved.length > 0 &&
      t('tiktok.uploader.moved', {
        count: moved.length,
        names: from.map(profileDisplayName).join(', '),
      }),
  ].filter(Boolean)
  if (texts.length === 0) return null
  return (
    <p role="alert" className="text-warning-foreground">
      {texts.join(' ')}{' '}
      {moved.length > 0 && (
        <button
          type="button"
          className="focus-ring rounded-sm underline underline-offset-2"
          onClick={() => {
            // The button can vanish together with the notice, so focus is handed on to the step
            // with the videos.
            actions.undoMove()
            focusNode('videos')
          }}
        >
          {t('tiktok.uploader.undoMove')}
        </button>
      )}
      {postedBy.filter(findProfile).map((id) => (
        <button
          key={id}
          type="button"
          className="focus-ring me-2 rounded-sm underline underline-offset-2"
          onClick={() => showPosts(id)}
        >
          {t('tiktok.posts.show', { name: nameOf(id) })}
        </button>
      ))}
    </p>
  )
}
