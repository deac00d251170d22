import { z } from 'zod'
import { flag, listOf, maybe, number, text, textOrNull } from '../../../common/checks'
import type {
  TikTokLoginResult,
  TikTokProxy,
  TikTokVerifyResult,
  UploadResult,
  UploadStartRequest,
} from '../../../common/tiktok'

export interface LaunchParams {
  userDataDir: string
  headless: boolean
  /** The user must not notice the window, unless TikTok asks for a person. */
  invisible: boolean
  proxy: TikTokProxy | null
  /** The browser to use; null for the first that is found. */
  chromePath: string | null
  lang: string
  timezone?: string
  /** Where nobody sees the window; null for one that is to be seen. */
  windowPosition: { x: number; y: number } | null
}

export type UploadParams = Pick<
  UploadStartRequest,
  'jobId' | 'tiktokUsername' | 'tiktokUserId' | 'videoPath' | 'caption' | 'settings' | 'isQuiet'
>

/**
 * What the sidecar does: the program that opens the browser of one account. Both speak in lines of JSON.
 * `launch` comes first and `close` last.
 */
export interface SidecarMethods {
  resolve_chrome(params: { chromePath: string | null }): {
    ready: boolean
    path: string | null
    channel: string | null
  }
  /** Answers the browser's process, which the host ends if the sidecar can't. */
  launch(params: LaunchParams): { pid: number | null }
  /** Answers when the user has signed in; null when they closed the window before. */
  login(params?: { language?: string }): TikTokLoginResult | null
  /** Answers when the window has gone, or nobody has used it for long. Asked once more, it comes forward. */
  show_posts(params: { language?: string }): void
  verify(): TikTokVerifyResult
  logout(): void
  upload(params: UploadParams): UploadResult
  /** Shows the user the window in which TikTok waits for them. Answers false where it doesn't. */
  come_forward(): boolean
  /** Lets the sidecar press Post. It has told `post_clicked` before, and that is on the disk now. */
  confirm_post(params: { jobId: string }): void
  /** Ends the upload, unless Post has been pressed. */
  cancel(): void
  close(): void
}

export interface SidecarRequest {
  id: number
  method: keyof SidecarMethods
  params: object
}

export interface SidecarFailure {
  name?: string
  message?: string
  reason?: string
}

const percentOrNull = number.nullable().catch(null)

/** What the sidecar tells unasked. */
export const sidecarEvent = z.discriminatedUnion('event', [
  /** The browser's window is gone. */
  z.object({ event: z.literal('close') }),
  z.object({
    event: z.literal('progress'),
    params: z.object({
      jobId: text,
      status: z.enum(['launching', 'uploading', 'posting', 'completed', 'failed', 'cancelled']),
      progress: percentOrNull,
      errorCode: textOrNull,
    }),
  }),
  z.object({
    event: z.literal('ledger'),
    params: z.object({
      jobId: text,
      /** `failed` and `cancelled` promise that nothing was posted. */
      phase: z.enum(['post_clicked', 'completed', 'failed', 'cancelled']),
      postUrl: textOrNull,
    }),
  }),
  /** How far the page had come before a failure. */
  z.object({
    event: z.literal('diag'),
    params: z.object({
      jobId: text,
      present: maybe(listOf(text)),
      visibleRetry: maybe(flag),
      uploadFailedText: maybe(flag),
    }),
  }),
])
export type SidecarEvent = z.infer<typeof sidecarEvent>
