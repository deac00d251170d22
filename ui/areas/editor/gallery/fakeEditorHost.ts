import type { answers } from '../../../gallery/fakeHost'

/** A project with a video in the editor. */
export const editorHost = {
  /** The editor's document as it is stored; null in a new project. */
  scene: null as string | null,
}

export const editorAnswers: typeof answers = {
  'draft:load': ({ name }) => (name === 'editor' ? editorHost.scene : null),
  'draft:save'({ name, text }) {
    if (name === 'editor') editorHost.scene = text
  },
  'editor:trash_other_media': () => undefined,
  'editor:keep_media': ({ path }) => path,
  probe_media: ({ filePath }) => ({
    ...{ path: filePath, duration_secs: 12, video_codec: 'h264', width: 1080, height: 1920 },
    ...{ fps: 30, pixel_format: 'yuv420p', audio_codec: 'aac', sample_rate: 48_000, channels: 2 },
  }),
}
