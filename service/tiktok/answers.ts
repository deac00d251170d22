type Awaitable<Value> = Value | Promise<Value>

export interface Refusal {
  status_code: number
  status_msg: string
}

/** What the real site is known to say instead of posting; not all of its numbers are known. */
export const REFUSALS = {
  tooMany: { status_code: 10, status_msg: 'Too many uploading attempts. Try again later.' },
  prevented: {
    status_code: 21,
    status_msg: 'You are temporarily prevented from posting. Try again later.',
  },
  guidelines: {
    status_code: 3013046,
    status_msg: 'Post not created due to a potential violation of our Community Guidelines.',
  },
  /** The page then says that something went wrong, whatever it was. */
  unknown: { status_code: 7, status_msg: '' },
} satisfies Record<string, Refusal>

/** For tests: how the site behaves. Functions are called at that very moment, and may wait. */
export interface SiteAnswers {
  /** Which date pickers the upload page has. The bare ones mark no days, and write 9 for 09. */
  pickers: 'new' | 'bare' | 'old'
  /** How far ahead a post is planned at least; it differs between accounts. */
  earliestMinutes: number
  /** A private account may post for its followers, and not for everyone. */
  isPrivate: boolean
  /** What the page calls its button to post. */
  postButton: string
  /** What comes when Post is pressed: a question while checks go on, a warning, or nothing. */
  checks: 'running' | 'restricted' | 'done'
  /** A puzzle for people covers the upload page. */
  puzzle: boolean
  /** Whoever opens the sign-in page, and isn't sent there, is signed in as if they had entered this name. */
  signIn: string | null
  /** Called when a video has arrived whole. */
  upload(): Awaitable<'uploaded' | 'failed'>
  /**
   * Called when the page posts, before the site does. `lost` posts and breaks off the answer, `silent`
   * posts and never answers, and `nameless` answers without the post's id.
   */
  post(): Awaitable<'posted' | 'nameless' | 'lost' | 'silent' | Refusal>
}

export const usualAnswers = (): SiteAnswers => ({
  pickers: 'new',
  earliestMinutes: 20,
  isPrivate: false,
  postButton: 'post_video_button',
  checks: 'running',
  puzzle: false,
  signIn: null,
  upload: () => 'uploaded',
  post: () => 'posted',
})
