import type { FfmpegProgress } from '../../../common/media'

/** 0 while unknown; some versions of FFmpeg report a time far below zero until the first frame. */
export const calcPercent = (outUs: number, totalUs: number | null) =>
  totalUs === null || totalUs <= 0 ? 0 : Math.min(100, Math.max(0, (outUs / totalUs) * 100))

/** Reads what one run of FFmpeg prints for `-progress`: blocks of `key=value` lines. */
export class ProgressParser {
  private fps = 0
  private speed = ''
  private outTime = ''
  private outTimeUs = 0

  /** Answers with a record at the end of each block. */
  feedLine(line: string, taskId: string, totalUs: number | null): FfmpegProgress | undefined {
    const [, key, value = ''] = /^([^=]*)=(.*)$/.exec(line.trim()) ?? []
    if (key === 'fps') this.fps = Number.parseFloat(value) || 0
    if (key === 'speed') this.speed = value.trim()
    if (key === 'out_time') this.outTime = value.trim()
    if (key === 'out_time_us') this.outTimeUs = Number.parseInt(value, 10) || 0
    if (key !== 'progress') return
    return {
      task_id: taskId,
      percent: calcPercent(this.outTimeUs, totalUs),
      fps: this.fps,
      speed: this.speed,
      time_elapsed: this.outTime,
    }
  }
}
