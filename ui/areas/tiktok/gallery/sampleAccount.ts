/*
 * Makes a signed-in sample profile whose id is its username, so that jobs and drafts can name it
 * directly.
 */
import type { TikTokProfile } from '../work/tiktokProfiles'

export const sampleAccount = (
  username: string,
  own: Partial<TikTokProfile> = {},
): TikTokProfile => ({
  id: username,
  label: username,
  username,
  avatarUrl: null,
  loginStatus: 'ok',
  userDataDir: `/profiles/${username}`,
  createdAt: '',
  proxy: null,
  engine: 'chrome',
  lastVerifiedAt: null,
  ...own,
})
