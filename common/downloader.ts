import { z } from 'zod'
import { flag, listOf, number, text } from './checks'

/** A TikTok channel, as the online service tells of it. */
export const tiktokUser = z.object({
  /** Its name in addresses, without the "@". */
  uniqueId: text,
  nickname: text.catch(''),
  /** The address of a picture. */
  avatar: text.catch(''),
  verified: flag.catch(false),
  followerCount: number.catch(0),
  videoCount: number.catch(0),
  heartCount: number.catch(0),
})
export type TikTokUser = z.infer<typeof tiktokUser>

export const tiktokVideo = z.object({
  id: text,
  title: text.catch(''),
  /** The address of a picture. */
  cover: text.catch(''),
  /** Where the file itself is; such an address soon ends. */
  playUrl: text,
  /** In seconds. */
  duration: number.catch(0),
  playCount: number.catch(0),
  diggCount: number.catch(0),
})
export type TikTokVideo = z.infer<typeof tiktokVideo>

export const tiktokVideoPage = z.object({
  videos: listOf(tiktokVideo),
  /** Asks for the next page. */
  cursor: z.coerce.string(),
  hasMore: flag.catch(false),
})
export type TikTokVideoPage = z.infer<typeof tiktokVideoPage>

export const downloadRequest = z.object({ jobId: text, url: text, savePath: text })
export type DownloadRequest = z.infer<typeof downloadRequest>

export interface DownloadProgress {
  jobId: string
  status: 'downloading' | 'completed' | 'failed' | 'cancelled'
  /** In bytes, as is `total`. */
  downloaded: number
  /** Null when unknown. */
  total: number | null
  /** The name of the error. */
  errorCode: string | null
}
