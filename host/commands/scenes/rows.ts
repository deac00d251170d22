/*
 * Answers what the page asks about scenes: finding cuts, splitting a film and fetching a source
 * picture. Requests become effects that `runForPage` runs. Failures in finding and splitting are
 * reported on the way and still reach the page, since tapping an error does not handle it.
 */
import { extname, join } from 'node:path'
import { Effect } from 'effect'
import type { SceneSplitResult } from '../../../common/scenes'
import { CancelledError, findOnnxError } from '../../lib/errors'
import { captureError, type TelemetryProps } from '../../lib/telemetry/telemetry'
import type { Host, Rows } from '../room'
import { detectScenes } from './detectScenes'
import { extractSourceFrame } from './sourceFrame'
import { splitScenes } from './splitScenes'

/**
 * In lower case, so that `.MOV` and `.mov` are counted as one; empty for a name without an
 * extension.
 */
const extensionOf = (path: string) => extname(path).toLowerCase()

/** What the user has cancelled is no failure. */
const reportFailure = (event: string, error: Error, props: TelemetryProps) =>
  Effect.sync(() => {
    if (!(error instanceof CancelledError)) captureError(event, error, props)
  })

export const sceneRows = ({ desktop, folders, runForPage, sender }: Host) =>
  ({
    scene_detect: ({ taskId, input }) => {
      const report = (error: Error) =>
        reportFailure('scene_detect_failed_main', error, {
          onnx_load_failure: findOnnxError(error)?.reason ?? 'none',
          threshold: input.threshold,
          input_ext: extensionOf(input.input_path),
        })
      const tell = sender('ffmpeg:progress')
      const folder = join(folders.appDataDir, 'scene-frames')
      // The search knows a percentage and nothing else, so the other fields of the message are
      // filled with blanks.
      const detect = detectScenes(taskId, input, folder, (percent) =>
        tell({ task_id: taskId, percent, fps: 0, speed: '', time_elapsed: '' }),
      )
      return runForPage(detect.pipe(Effect.tapError(report)))
    },
    scene_split: ({ taskId, input }) => {
      const { mode, cuts } = input
      const input_ext = extensionOf(input.input_path)
      const report = (error: Error) =>
        reportFailure('scene_split_failed_main', error, { mode, cuts: cuts.length, input_ext })
      // A split may succeed as a whole while single clips fail, which `tapError` would not see.
      // They make one report together, with the first error and the counts, such as 3 of 12.
      const reportClips = ({ clips }: SceneSplitResult) =>
        Effect.sync(() => {
          const failed = clips.filter(({ success }) => !success)
          if (failed.length === 0) return
          captureError('scene_split_clips_failed', failed[0]?.error, {
            clips_failed: failed.length,
            clips_total: clips.length,
            mode,
            input_ext,
          })
        })
      const split = splitScenes(taskId, input, desktop.trash, sender('ffmpeg:progress')).pipe(
        Effect.tap(reportClips),
        Effect.tapError(report),
      )
      return runForPage(split)
    },
    // Its failures go to the page without a report.
    extract_source_frame: ({ input }) => runForPage(extractSourceFrame(input.input_path)),
  }) satisfies Rows<'scenes'>
