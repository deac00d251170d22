/*
 * Shows the TikTok downloader in the gallery with a made-up channel, a fake host and a history of
 * jobs. For each scene `prepare` sets up the files, the answers of the service and the saved jobs,
 * and `begin` then acts on the work as a user would. The videos are made from their index alone,
 * so those in the history, in the channel and in the downloads are the same ones. `isOffline` and
 * `channel` are shared by the module, and each `prepare` sets them anew.
 */
import type { TikTokUser, TikTokVideo } from '../../../../common/downloader'
import { answerNext, answers, hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { failure } from '../../../gallery/fakeTasks'
import { LONG_NAME } from '../../../gallery/sampleData'
import { sampleThumbnail } from '../../../gallery/sampleThumbnail'
import { WorkflowScenes } from '../../../gallery/WorkflowScenes'
import { type DownloadJob, downloadFileName } from '../work/downloadJobs'
import { type DownloadWork, downloadWork } from '../work/downloadWork'

/**
 * All parts may be left out. A scene without `begin` starts with nothing looked up.
 */
interface Scene {
  videos?: TikTokVideo[]
  hasMore?: boolean
  isOffline?: boolean
  /** What was downloaded before. */
  jobs?: DownloadJob[]
  /** What the user does first. */
  begin?(work: DownloadWork): void
}

const CHANNEL = 'vay.hoa.mua.he'

const USER: TikTokUser = {
  uniqueId: CHANNEL,
  nickname: 'Váy hoa Lan Anh 🌸',
  avatar: sampleThumbnail(3),
  verified: true,
  followerCount: 128_400,
  videoCount: 312,
  heartCount: 2_540_000,
}

const TITLES = [
  'Mặc thử váy hoa nhí cho ngày đi biển 🌊 #vayhoa #muahe',
  '',
  'Livestream tối thứ sáu',
  `${LONG_NAME} – mẫu mới về trong tuần này, chị em nhớ ghé xem nhé`,
]

/**
 * Titles repeat after four videos, the second of them empty. Views triple from one video to the
 * next and start over after eight: index 3 has 950 × 27 = 25,650, index 8 has 950 again.
 */
const videos = (count: number) =>
  Array.from({ length: count }, (_, index): TikTokVideo => {
    const id = String(7_300_000_000 + index)
    const title = TITLES[index % TITLES.length] ?? ''
    const counts = {
      duration: 8 + index * 7.3,
      playCount: 950 * 3 ** (index % 8),
      diggCount: index,
    }
    return { id, title, cover: sampleThumbnail(index), playUrl: `/${id}`, ...counts }
  })

const job = (
  { id, title, cover, playUrl: url }: TikTokVideo,
  status: DownloadJob['status'],
  errorCode: string | null = null,
): DownloadJob => {
  // The video's `playUrl` becomes the job's `url`, the same value by which the fake host
  // recognises the third video.
  const video = { videoId: id, username: CHANNEL, title, cover, url, savePath: `/${id}.mp4` }
  return { id: `${status} ${id}`, ...video, status, errorCode }
}

/**
 * The first four get names because jobs, files and the host refer to them. The other 41 fill the
 * long history.
 */
const [first, second, third, fourth, ...others] = videos(45) as [
  ...[TikTokVideo, TikTokVideo, TikTokVideo, TikTokVideo],
  ...TikTokVideo[],
]

/**
 * One job for each way to end, with two different error codes for the failed ones.
 */
const ENDED = [
  job(first, 'completed'),
  job(second, 'failed', 'linkEnded'),
  job(third, 'failed', 'DISK_FULL'),
  job(fourth, 'cancelled'),
]

/**
 * A fresh id makes each lookup a new one, even for the same name. A null name stands for input in
 * which no channel was found.
 */
const lookup = (name: string | null) => ({ name, id: crypto.randomUUID() })

const find = ({ actions }: DownloadWork) =>
  actions.browse({ typed: `@${CHANNEL}`, lookup: lookup(CHANNEL) })

/**
 * The channel is looked up first, then its first `count` videos are started. With 2 both finish;
 * with 5 the third stays half done.
 */
function download(work: DownloadWork, count: number) {
  find(work)
  work.actions.download(videos(count), CHANNEL, '/downloads')
}

/**
 * Marks all 30 loaded videos while the channel has more. `hasFailed` decides whether the scene
 * shows the selection as still going on or as broken off with only a part.
 */
const selectAll = (hasFailed: boolean) => (work: DownloadWork) => {
  find(work)
  const selected = videos(30).map(({ id }) => id)
  work.actions.browse({ selected, selectingAll: { hasFailed } })
}

const SCENES: Record<string, Scene> = {
  Found: { videos: videos(30), hasMore: true, jobs: ENDED, begin: find },
  Empty: {},
  'Not found': {
    begin: ({ actions }) => actions.browse({ lookup: lookup(null) }),
  },
  'No videos': { videos: [], begin: find },
  Selected: {
    videos: videos(9),
    begin(work) {
      find(work)
      work.actions.browse({ selected: [first.id, third.id] })
    },
  },
  'Selecting all': { videos: videos(30), hasMore: true, begin: selectAll(false) },
  'Selected in part': { videos: videos(30), hasMore: true, begin: selectAll(true) },
  Offline: { videos: videos(9), isOffline: true, begin: (work) => download(work, 5) },
  Downloading: { videos: videos(9), jobs: ENDED, begin: (work) => download(work, 5) },
  Downloaded: { videos: videos(9), begin: (work) => download(work, 2) },
  'Long history': { jobs: others.map((video) => job(video, 'completed')) },
}

let isOffline = false

/** The third video of a run only comes half. */
const host: typeof answers = {
  // Offline, each start is rejected. Otherwise a download is done at once, except the third video:
  // it reports 7 of 14 million bytes and its promise never settles, so the job stays at half. The
  // timeout lets the call return before the progress is sent.
  async 'tiktok:download_start'({ jobId, url, savePath }) {
    if (isOffline) throw failure('TikTokDownloadFailed', 'offline')
    if (url !== third.playUrl) return { jobId, savePath }
    const half = { status: 'downloading', downloaded: 7e6, total: 14e6, errorCode: null } as const
    setTimeout(() => sendHostEvent('tiktok:download_progress', { jobId, ...half }))
    return new Promise(() => {})
  },
  'tiktok:download_cancel': () => undefined,
}

/** What the online service has of the channel by now. */
let channel = { videos: [] as TikTokVideo[], cursor: '30', hasMore: false }

async function prepare(scene: Scene, projectDir: string) {
  // The defaults matter as much as the values: they replace what the scene before had set.
  const { videos = [], hasMore = false, jobs = [] } = scene
  isOffline = scene.isOffline ?? false
  // Only these two have a file on the fake disk, under the name that `downloadFileName` gives
  // them. The second and third, whose jobs failed, have none.
  for (const video of [first, fourth]) {
    const path = `${projectDir}/tiktok-downloads/${CHANNEL}/${downloadFileName(video)}`
    hostState.files.set(path, { url: '', size: 7e6 })
  }
  const path = `/server/tiktok/user/${CHANNEL}`
  channel = { videos, cursor: '30', hasMore }
  answerNext(path, () => Response.json(USER))
  // The answer reads `channel` when the request comes, not when it is set up here.
  answerNext(`${path}/videos`, () => Response.json(channel))
  // The history comes in as the saved draft of the downloads, written as JSON. Any other draft is
  // answered with null, as if none had been saved.
  answers['draft:load'] = ({ name }) => (name === 'tiktok-downloads' ? JSON.stringify(jobs) : null)
}

/** Videos of a channel, with a host that fetches none. */
export const DownloaderPage = () => (
  <WorkflowScenes
    scenes={SCENES}
    workflow="tiktok-downloader"
    work={downloadWork}
    host={host}
    prepare={prepare}
  />
)
