/*
 * Shows the posting workflow, and the older uploader, in scenes that share one set of samples.
 * Accounts, videos, jobs and plan entries are all made from small numbers: a position in SHOPS, a
 * video index and minutes from NOW. For each scene prepare resets the fake host, fills the profile
 * store and lays out the sample files; begin, where given, acts through the work's own actions.
 * The failures come from the host's post function, so they appear only when something is posted.
 */
import {
  dayKeyOf,
  defaultPostSettings,
  type UploadJob,
  type UploadPlanEntry,
} from '../../../../common/tiktok'
import { hostState } from '../../../gallery/fakeHost'
import { projects } from '../../../gallery/sampleData'
import { makeSampleFiles } from '../../../gallery/sampleFiles'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { TikTokUploaderPage as TikTokUploader } from '../older/TikTokUploaderPage'
import { type ComposeDraft, emptyDraft, newDraftVideo } from '../work/composeDraft'
import { daysLater } from '../work/schedule'
import { listProfiles, removeProfile, upsertProfile } from '../work/tiktokProfiles'
import { type TikTokWork, tiktokWork } from '../work/tiktokWork'
import { READY, resetTikTokHost, tiktokAnswers, type tiktokHost } from './fakeTikTokHost'
import { sampleAccount } from './sampleAccount'

/**
 * The helpers below name an account by its position here, so a change of order moves jobs and
 * drafts to other accounts. The names also serve as profile ids, as sampleAccount makes the id
 * from the username.
 */
const SHOPS = [
  'shop.vay.hoa',
  'giay_chay_bo',
  'son.duong',
  'nhacuadep',
  'mebe.sale',
  'do_bep_24h',
  'phukien.xinh',
  'thoitrangnam_chinhhang_saigon',
]
const LONG = 'Váy hoa nhí mùa hè 2027 bản dài có giọng đọc và phụ đề tiếng Anh.mp4'
/**
 * Read once when the module loads, so that all the sample times keep their distance from one
 * another however long the gallery stays open.
 */
const NOW = Date.now()
const MINUTE_MS = 60_000

/**
 * The account at position 2, son.duong, has an expired login, which fits the jobs in AFTERNOON
 * that wait with TikTokLoginExpired. Every second account goes without a picture.
 */
const account = (username: string, index: number) =>
  sampleAccount(username, {
    avatarUrl: index % 2 ? null : '/icon.svg',
    loginStatus: index === 2 ? 'expired' : 'ok',
  })

/**
 * Index 4 gives /clips/video_5.mp4, while 3, 23, 43 and so on all give the one long name and
 * therefore the same path.
 */
const pathOf = (index: number) => `/clips/${index % 20 === 3 ? LONG : `video_${index + 1}.mp4`}`

/** So many videos for each account. */
const dealt = (...counts: number[]): Record<string, ComposeDraft> =>
  Object.fromEntries(
    counts.map((count, shop) => [
      SHOPS[shop],
      {
        videos: Array.from({ length: count }, (_, index) => ({
          ...newDraftVideo(pathOf(shop * 20 + index)),
          durationSecs: 12 + index,
        })),
        caption: shop === 0 ? 'Váy hoa mùa hè, freeship hôm nay! #vayhoa #muahe' : '',
        settings: defaultPostSettings(),
      },
    ]),
  )

/**
 * Counts on through all the scenes, which are built together when the module loads, so no two
 * posts get the same id.
 */
let made = 0
/**
 * Makes what a job and a plan entry have in common. The minutes count from NOW and may be negative
 * for a post whose time has passed.
 */
function post(shop: number, inMinutes: number) {
  const index = made++
  const videoPath = pathOf(index)
  const profileId = SHOPS[shop] ?? ''
  const dateISO = new Date(NOW + inMinutes * MINUTE_MS).toISOString()
  return {
    id: `post ${index}`,
    profileId,
    videoPath,
    caption: '',
    videoName: videoPath.replace('/clips/', ''),
    settings: { ...defaultPostSettings(), whenToPost: { kind: 'schedule', dateISO } as const },
  }
}

/**
 * The given fields are spread last, so they can replace the defaults as well as what post has
 * made.
 */
const job = (shop: number, inMinutes: number, own: Partial<UploadJob> = {}): UploadJob => ({
  ...post(shop, inMinutes),
  profileLabel: SHOPS[shop] ?? '',
  videoIndex: 0,
  status: 'queued',
  errorCode: null,
  errorReason: null,
  tiktokPostUrl: null,
  sourceKey: null,
  retries: 0,
  updatedAt: new Date(NOW).toISOString(),
  ...own,
})

/**
 * The days are added as minutes to the time of the post: planned(0, 60) is due 60 + 1440 = 1500
 * minutes after NOW and is listed under tomorrow's day.
 */
const planned = (shop: number, inMinutes: number, days = 1): UploadPlanEntry => ({
  ...post(shop, inMinutes + days * 1440),
  day: dayKeyOf(new Date(daysLater(NOW, days))),
  projectId: projects[0]?.id ?? '',
  createdAt: NOW,
})

const many = <Item,>(length: number, item: (index: number) => Item) =>
  Array.from({ length }, (_, index) => item(index))

/**
 * For a job last changed the day before; without this, job would mark it as changed at NOW.
 */
const yesterday = { updatedAt: new Date(daysLater(NOW, -1)).toISOString() }

/**
 * The 21 queued jobs give seven accounts three posts each: indexes 0, 7 and 14 all go to account
 * 0, at 75, 90 and 105 minutes. Account 2 is passed over there and gets its own four jobs with the
 * expired login. In the plan, nine entries are for tomorrow and five for the day after.
 */
const AFTERNOON: Partial<typeof tiktokHost> = {
  jobs: [
    job(0, 60, { status: 'uploading' }),
    ...many(21, (index) => job([0, 1, 3, 4, 5, 6, 7][index % 7] ?? 0, 75 + 15 * (index % 3))),
    job(4, 45, { status: 'completed' }),
    job(5, -20, { status: 'completed' }),
    job(3, 30, { status: 'failed', errorCode: 'InterruptedAfterPost' }),
    ...many(4, () => job(2, 30, { errorCode: 'TikTokLoginExpired' })),
    job(6, 30, { status: 'failed', errorCode: 'TikTokCopyrightBlocked' }),
    job(1, 30, { status: 'cancelled' }),
    job(7, -1400, { status: 'completed', ...yesterday }),
  ],
  plan: many(14, (index) => planned(index % 2, 60 + index * 15, index < 9 ? 1 : 2)),
}

/** Two of these were started for the user alone, and with another caption. */
const CAME_BACK: ComposeDraft = {
  ...emptyDraft(defaultPostSettings()),
  caption: 'Freeship hôm nay! #muahe',
  videos: many(4, (index) => ({
    ...newDraftVideo(pathOf(index)),
    ...(index < 2 && {
      kept: {
        caption: 'Váy hoa nhí cho mùa hè, nhiều màu',
        position: index + 1,
        settings: { ...defaultPostSettings(), whoCanWatch: 'only_you' },
      },
    }),
  })),
}

interface Scene {
  /** How many accounts there are. */
  shops?: number
  /**
   * Only what differs from the untouched host; the rest comes back to its starting value in
   * prepare.
   */
  host?: Partial<typeof tiktokHost>
  /** What the user does first. */
  begin?(work: TikTokWork): void
}

/**
 * Gives the error its name too, which the message alone would not do.
 */
const failure = (name: string) => Object.assign(new Error(name), { name })

const SCENES: Record<string, Scene> = {
  'Dealing out': { host: { drafts: dealt(8, 8, 7, 0, 7) } },
  Empty: {},
  'No account': { shops: 0 },
  'Videos before accounts': {
    shops: 0,
    // With no account to give them to, the videos are added under null.
    begin: ({ actions }) => void actions.addVideos(null, [pathOf(0), pathOf(1)]),
  },
  'No browser': { host: { runtime: { ...READY, ready: false } } },
  'Only tried out': { host: { runtime: { ...READY, standIn: true }, drafts: dealt(3) } },
  'Some left out': {
    host: { ...AFTERNOON, drafts: dealt(2) },
    // Offers the first account the videos of all the jobs in AFTERNOON, whatever their status, so
    // each of the paths is already in the queue when it is added.
    begin: ({ actions }) => {
      const waiting = AFTERNOON.jobs?.map(({ videoPath }) => videoPath) ?? []
      void actions.addVideos('shop.vay.hoa', waiting)
    },
  },
  'Voices made by AI': {
    host: { drafts: dealt(5, 3), aiSpeech: [pathOf(0), pathOf(3)] },
  },
  'Voices switched off': {
    host: { drafts: dealt(5, 3), aiSpeech: [pathOf(0)] },
    // Passes only the one field that changes, unlike the scene below, which hands over a full set
    // of settings.
    begin: ({ actions }) => actions.setSettings('shop.vay.hoa', { aiGenerated: false }),
  },
  'Too soon': {
    host: { drafts: dealt(3, 3) },
    // Sets a time ten minutes after NOW, for the first of the two accounts only.
    begin({ actions }) {
      const dateISO = new Date(NOW + 10 * MINUTE_MS).toISOString()
      const whenToPost = { kind: 'schedule', dateISO } as const
      actions.setSettings('shop.vay.hoa', { ...defaultPostSettings(), whenToPost })
    },
  },
  Afternoon: { host: AFTERNOON },
  'Next twenty wait': { host: { jobs: many(3, () => job(0, 300, { videoIndex: 20 })) } },
  'TikTok takes no more': {
    host: { ...AFTERNOON, post: () => Promise.reject(failure('TikTokRateLimited')) },
  },
  'No connection': {
    host: {
      ...AFTERNOON,
      isOnline: false,
      // The rejection is made inside the function, when a post is tried. A promise rejected while
      // SCENES is being built would have nobody to handle it.
      post: () => Promise.reject(failure('TikTokUploadFailed')),
    },
  },
  'The page has changed': {
    host: { ...AFTERNOON, post: () => Promise.reject(failure('TikTokPageChanged')) },
  },
  'TikTok asks a person': { host: { ...AFTERNOON, asksPerson: true } },
  'TikTok wants a person': {
    host: { ...AFTERNOON, post: () => Promise.reject(failure('TikTokPersonNeeded')) },
  },
  'On two computers': {
    host: {
      started: { there: {} },
      jobs: [
        ...many(3, () => job(0, 60)),
        job(0, 30, {
          status: 'failed',
          errorCode: 'StartedElsewhere',
          errorReason: '@shop.vay.hoa',
        }),
        job(0, 30, { status: 'failed', errorCode: 'TakenElsewhere' }),
      ],
    },
  },
  'Came back': { host: { drafts: { 'shop.vay.hoa': CAME_BACK } } },
  'For several accounts': {
    shops: 3,
    host: { drafts: { '': dealt(12)[SHOPS[0] ?? ''] as ComposeDraft } },
  },
}

/**
 * The host is reset first and the old accounts are removed before the new ones go in, so nothing
 * of the last scene mixes with this one.
 */
async function prepare({ shops, host }: Scene) {
  resetTikTokHost(host)
  for (const { id } of listProfiles()) removeProfile(id)
  // Without a number slice takes all eight accounts, and with 0 none. The mapping comes before the
  // reversal, so each account keeps the index of its place in SHOPS and the expired one stays the
  // same.
  for (const shop of SHOPS.slice(0, shops).map(account).toReversed()) upsertProfile(shop)
  // The 200 paths cover the indexes in use; the highest that dealt reaches is 4 * 20 + 6 = 86.
  await makeSampleFiles(many(200, pathOf))
  // Leaves /clips/video_5.mp4 without a file, so that one sample video is missing. It has to
  // follow the line above, which would put the file back.
  hostState.files.delete(pathOf(4))
}

/** The posting workflow, with a host that posts nothing. */
export const TikTokWorkflowPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="tiktok-workflow"
    work={tiktokWork}
    host={tiktokAnswers}
    prepare={prepare}
  />
)

/** The same in the older screen. */
export const TikTokUploaderPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="tiktok-workflow"
    screen={TikTokUploader}
    work={tiktokWork}
    host={tiktokAnswers}
    prepare={prepare}
  />
)
