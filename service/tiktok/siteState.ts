import type { PostSettings } from '../../common/tiktok'

/** What stands in for TikTok keeps of a post. The video itself isn't kept, for it may fill the disk. */
export interface SitePost
  extends Pick<
    PostSettings,
    'whoCanWatch' | 'allowComment' | 'allowReuse' | 'discloseContent' | 'aiGenerated'
  > {
  id: string
  username: string
  caption: string
  /** The tags and names in the caption that were chosen from a list. Others lead nowhere. */
  links?: string[]
  file: { name: string; size: number; sha256: string }
  /** Milliseconds since the epoch. */
  postedAt: number
  /** The same; null when it was posted at once. */
  scheduledFor: number | null
}

export interface SiteState {
  /** Part of its address, since other users of the computer reach the service too. */
  key: string
  /** Of tokens only the digest is kept. */
  signIns: { tokenDigest: string; username: string }[]
  /** The latest ones first. */
  posts: SitePost[]
  /** Those of renamed accounts, and of whoever takes their old names. The latest ones first. */
  userIds?: { username: string; userId: string }[]
}
