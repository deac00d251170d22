import {
  DEFAULT_CHANNELS,
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_SAMPLE_RATE,
  DEFAULT_WIDTH,
} from '../../../common/media'

/** What every generated video is. */
export const VIDEO_SPEC = {
  TARGET_WIDTH: DEFAULT_WIDTH,
  TARGET_HEIGHT: DEFAULT_HEIGHT,
  TARGET_FPS: DEFAULT_FPS,
  AUDIO_RATE: DEFAULT_SAMPLE_RATE,
  AUDIO_CHANNELS: DEFAULT_CHANNELS,
  /** Seconds by which video and voice-over may differ. */
  DEFAULT_TOLERANCE: 2,
}

/** Each section's share where a whole length is split. */
export const SECTION_PROPORTIONS = { open: 0.15, body: 0.7, end: 0.15 }
