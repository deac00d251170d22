/*
 * Sample records that gallery pages share: a user, some projects, a long name and the media
 * details of a film. The times of the projects count back from the moment of import.
 */
import type { MediaInfo } from '../../common/media'
import type { ProjectMeta } from '../../common/projects'
import type { SessionUser } from '../online/account'

const DAY = 86_400_000

export const user: SessionUser = {
  id: 'u1',
  name: 'Nguyễn Thị Lan',
  email: 'lan@example.com',
  image: '/icon.png',
  createdAt: null,
}

/**
 * The index sets id and age: the first is `p1`, created 40 days ago and updated just now; the
 * fourth is `p4`, with 43 and 3 days. The list thus runs from the latest update to the oldest.
 */
export const projects: ProjectMeta[] = [
  'Váy hoa mùa hè',
  'Áo khoác gió nữ dáng dài chống nắng chống tia UV bản mới nhất 2026',
  'Son dưỡng',
  'Giày chạy bộ',
].map((name, index) => ({
  id: `p${index + 1}`,
  name,
  createdAt: Date.now() - (40 + index) * DAY,
  updatedAt: Date.now() - index * DAY,
}))

export const LONG_NAME =
  'Công ty trách nhiệm hữu hạn một thành viên thời trang và phụ kiện Ánh Dương'

/** What the host tells of a film of a phone. */
export const sampleFilm = (path: string, duration_secs: number): MediaInfo => ({
  path,
  duration_secs,
  video_codec: 'h264',
  width: 1080,
  height: 1920,
  fps: 30,
  pixel_format: 'yuv420p',
  audio_codec: 'aac',
  sample_rate: 48_000,
  channels: 2,
})
