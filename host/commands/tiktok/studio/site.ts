import { z } from 'zod'
import { number, text } from '../../../../common/checks'
import type { PostSettings } from '../../../../common/tiktok'
import { TikTokError, type TikTokFailure } from '../errors'

/**
 * All that is known of TikTok's own pages: where they are, how their parts are found, what these say,
 * and what it means. When the site changes, this is the file to mend. Texts are those of the English
 * page.
 */

/** A part of a page. */
export interface Part {
  css: string
  /** Where several fit, the first one that can be seen is meant, and not the last. */
  isFirst?: boolean
  /** What it says, or what was typed into it. */
  text?: RegExp
  /** What the dialog around it says. */
  dialog?: RegExp
}

const SITE = process.env.QUORVANE_TIKTOK || 'https://www.tiktok.com'
const addressOf = (path: string) => new URL(path, SITE).href

export const ADDRESSES = {
  /** The user reads these two. */
  signIn: (language: string) => addressOf(`/login?lang=${language}`),
  posts: (language: string) => addressOf(`/tiktokstudio/content?lang=${language}`),
  home: addressOf('/tiktokstudio?lang=en'),
  upload: addressOf('/tiktokstudio/upload?lang=en'),
  /** Tells which account is signed in. */
  account: addressOf('/passport/web/account/info/'),
  /** Asked by the page when it posts. */
  posting: addressOf('/tiktok/web/project/post/*'),
}

const isAt = (path: string) => (address: string) =>
  address.startsWith(SITE) && new URL(address).pathname.startsWith(path)
export const isOfSite = isAt('/')
export const isSignIn = isAt('/login')
/** Where the page goes by itself once it has posted. */
export const isListOfPosts = isAt('/tiktokstudio/content')

const part = (css: string, text?: RegExp): Part => ({ css, text })
const inside = (name: string, css: string, text?: RegExp) =>
  part(`[data-e2e=${name}_container] ${css}`, text)
const button = (text: RegExp, dialog: RegExp): Part => ({
  css: ':is([role=dialog], .TUXModal) button',
  text,
  dialog,
})

/** What covers the page or asks something before it goes on, with the button that is meant. */
export const QUESTIONS = [
  part('tiktok-cookie-banner >>> button', /^Decline/),
  part('.react-joyride__tooltip button', /^Got it/),
  button(/^Cancel/, /automatic content checks/),
  button(/^No$/, /cancel your upload/),
  button(/^Allow/, /saved for scheduled posting/),
  button(/^Turn on/, /AI-generated/),
]

/** A riddle that tells people from programs. */
export const PUZZLE = part('[id*=captcha]')

export const PICTURE = part('img[data-tt=components_Avatar_AvatarImg]')

export const UPLOAD = {
  file: 'input[type=file][accept*=video]',
  status: part('[data-e2e=upload_status_container]'),
  isDone: /Uploaded\s*\([\d.,]+\s*.?B\)/,
  hasFailed: /couldn.t upload|upload failed/i,
  isRefused: /not supported|unsupported|too (large|long|short)/i,
}

export const CAPTION = {
  editor: inside('caption', '[contenteditable=true]'),
  filled: inside('caption', '[contenteditable=true]', /\S/),
  /** Offered for a tag or a name that is being typed. */
  suggestion: (typed: string) =>
    part(
      typed.startsWith('#') ? '.hash-tag-topic' : '.mention-list-popover *',
      new RegExp(`^[#@]?${typed.slice(1).replaceAll('.', '\\.')}$`, 'iu'),
    ),
}

export const AUDIENCE = {
  field: (text?: RegExp) => inside('video_visibility', 'button[role=combobox]', text),
  option: (text: RegExp) => part('[role=option]', text),
  names: { everyone: /^Everyone/, friends: /^Friends/, only_you: /^Only you/ } satisfies Record<
    PostSettings['whoCanWatch'],
    RegExp
  >,
  /** What a private account has in the place of everyone. */
  followers: /^Followers/,
}

/** Hides the switches. */
export const MORE = part('[data-e2e=advanced_settings_container] ::-p-text(Show more)')

export const IS_ON = ':is([aria-checked=true], :checked, :has(:checked))'
export const IS_LOCKED = ':is([aria-disabled=true], :disabled)'

export const SWITCHES = {
  allowComment: inside('user_perm', 'label', /^Comment/),
  allowReuse: inside('user_perm', 'label', /^Reuse/),
  discloseContent: inside('disclose_content', '[role=switch]'),
  /** Only there for content that is disclosed, of which the page wants to know more. */
  yourBrand: inside('disclose_content', 'label', /^Your brand/),
  aiGenerated: inside('aigc', '[role=switch]'),
}

export const SCHEDULE = {
  now: inside('schedule', 'label', /^Now/),
  later: inside('schedule', 'label', /^Schedule/),
  isLater: 'input[name=postSchedule][value=schedule]:checked',
}

/** The time that a clock on the wall shows. */
export interface WallTime {
  year: number
  /** 1 to 12. */
  month: number
  day: number
  hour: number
  minute: number
}

const two = (number: number) => String(number).padStart(2, '0')
/** Some pages write 9 for 09. */
const oneOrTwo = (number: number) => (number < 10 ? `0?${number}` : `${number}`)
const monthName = ({ year, month }: WallTime, length: 'long' | 'short') =>
  new Date(year, month - 1).toLocaleString('en-US', { month: length })
const exactly = (text: string | number) => new RegExp(`^${text}$`)

export interface Picker {
  date: Part
  time: Part
  /** What the two say when this is chosen. */
  chosenDate: (time: WallTime) => Part
  chosenHour: (time: WallTime) => Part
  chosenTime: (time: WallTime) => Part
  /** Stand above the days of a month. */
  titles: (time: WallTime) => Part[]
  nextMonth: Part
  day: (time: WallTime) => Part
  hour: (time: WallTime) => Part
  minute: (time: WallTime) => Part
}

const DATE = '[role=combobox][aria-label="Select date"]'
const TIME = '[role=combobox][aria-label="Select time"]'

const newPicker: Picker = {
  date: part(DATE),
  time: part(TIME),
  chosenDate: (time) =>
    part(DATE, exactly(`${monthName(time, 'short')} ${time.day}, ${time.year}`)),
  chosenHour: ({ hour }) => part(TIME, new RegExp(`^${oneOrTwo(hour)}:`)),
  chosenTime: ({ hour, minute }) => part(TIME, exactly(`${oneOrTwo(hour)}:${oneOrTwo(minute)}`)),
  titles: (time) => [
    part('.DatePicker__titleMonth', exactly(monthName(time, 'long'))),
    part('.DatePicker__titleYear', exactly(time.year)),
  ],
  nextMonth: part('.DatePicker__panel [aria-label="Next month"]'),
  // Where the days of other months look the same, those of the month before come first.
  day: ({ day }) => ({
    css: '.DatePicker__day:not([data-outside=true], [data-disabled=true])',
    text: exactly(day),
    isFirst: day < 15,
  }),
  hour: ({ hour }) => option('Hours', hour),
  minute: ({ minute }) => option('Minutes', minute),
}

const option = (unit: string, number: number) =>
  part(
    [number, two(number)]
      .map((number) => `::-p-aria([name="${unit} ${number}"][role="option"])`)
      .join(),
  )

const FIELDS = '.scheduled-picker input'

const oldPicker: Picker = {
  date: part(FIELDS, /^\d{4}-/),
  time: part(FIELDS, /^\d\d:/),
  chosenDate: ({ year, month, day }) => part(FIELDS, exactly(`${year}-${two(month)}-${two(day)}`)),
  chosenHour: ({ hour }) => part(FIELDS, new RegExp(`^${two(hour)}:`)),
  chosenTime: ({ hour, minute }) => part(FIELDS, exactly(`${two(hour)}:${two(minute)}`)),
  titles: (time) => [
    part('.calendar-wrapper .month-title', exactly(monthName(time, 'long'))),
    part('.calendar-wrapper .year-title', exactly(time.year)),
  ],
  nextMonth: part('.calendar-wrapper .arrow'),
  day: ({ day }) => part('.calendar-wrapper .day.valid', exactly(day)),
  hour: ({ hour }) => part('.tiktok-timepicker-left', exactly(two(hour))),
  minute: ({ minute }) => part('.tiktok-timepicker-right', exactly(two(minute))),
}

/** An account has one or the other. */
export const PICKERS = [newPicker, oldPicker]

const POST_BUTTON = 'button[data-e2e=post_video_button]'

export const POST = {
  button: part(
    `${POST_BUTTON}:not([aria-disabled=true], [data-disabled=true], [data-loading=true])`,
  ),
  /** It is there as soon as there is a file. */
  waitingButton: part(POST_BUTTON),
  /** Asked where the checks of the video go on. */
  evenSo: button(/^Post now/, /Continue to post/),
  /** Shown instead of posting. */
  isRestricted: part(':is([role=dialog], .TUXModal)', /Content may be restricted/),
}

/** A row in the list of posts, with the caption. Only the latest are there. */
export const POSTED = 'a[data-tt=components_PostInfoCell_a]'

/** When a post was made, in milliseconds since the epoch: its number begins with the seconds. */
export function timeOfPost(address: string) {
  const [, id] = /\/video\/(\d+)/.exec(address) ?? []
  return id ? Number(BigInt(id) >> 32n) * 1000 : 0
}

/** What tells in a report how far a page had come. */
export const MARKERS = {
  upload_status: UPLOAD.status,
  caption_field: CAPTION.editor,
  post_button: POST.button,
  dialog: part('[role=dialog]'),
  puzzle: PUZZLE,
}

/** What TikTok answers to the page that posts. */
export const postAnswer = z.object({
  status_code: number,
  status_msg: text.catch(''),
  single_post_resp_list: z.array(z.object({ item_id: text })).catch([]),
})
export type PostAnswer = z.infer<typeof postAnswer>

export const isPosted = ({ status_code }: PostAnswer) => status_code === 0

export const postUrl = ({ single_post_resp_list: [post] }: PostAnswer, username: string) =>
  post ? addressOf(`/@${username}/video/${post.item_id}`) : null

const REFUSALS: [number, RegExp, TikTokFailure][] = [
  [8, /login expired/i, 'TikTokLoginExpired'],
  [21, /too many|temporarily/i, 'TikTokRateLimited'],
  [3013046, /guidelines|copyright/i, 'TikTokCopyrightBlocked'],
]

/** Why TikTok has not posted. */
export function refusalIn({ status_code, status_msg }: PostAnswer) {
  const known = REFUSALS.find(([code, words]) => code === status_code || words.test(status_msg))
  return new TikTokError(
    known?.[2] ?? 'TikTokPersonNeeded',
    `TikTok: ${status_msg} (${status_code})`,
  )
}
