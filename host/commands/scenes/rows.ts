import { extname } from 'node:path'
import { Effect } from 'effect'
import { findOnnxError } from '../../lib/errors'
import { captureError } from '../../lib/telemetry/telemetry'
import { type Host, NOT_BUILT, type Rows } from '../room'
import { detectScenes } from './detectScenes'

const extensionOf = (path: string) => extname(path).toLowerCase()

export const sceneRows = ({ window, run }: Host) =>
  ({
    scene_detect: ({ input }) => {
      const report = (error: Error) =>
        Effect.sync(() =>
          captureError('scene_detect_failed_main', error, {
            onnx_load_failure: findOnnxError(error)?.reason ?? 'none',
            threshold: input.threshold,
            input_ext: extensionOf(input.input_path),
          }),
        )
      return run(detectScenes(input).pipe(Effect.tapError(report)), { signal: window.pageGone })
    },
    scene_split: NOT_BUILT,
    extract_source_frame: NOT_BUILT,
  }) satisfies Rows<'scenes'>
