import { type HostFailures, isFailure } from '../../common/errors'
import { i18n } from '../i18n/i18n'

const KEYS = {
  vcredist_missing: 'sceneDetector.errorVcredist',
  binary_corrupt: 'sceneDetector.errorBinaryCorrupt',
  binary_missing: 'sceneDetector.errorBinaryCorrupt',
  model_damaged: 'sceneDetector.errorModelDamaged',
  model_unusable: 'speech.unusable',
  knows_no_words: null,
  unknown: null,
} as const satisfies Record<HostFailures['OnnxError'], string | null>

/** Says in the user's words why a model can't be loaded, and what helps; null for anything else. */
export function modelProblem(error: unknown): { title: string; help: string } | null {
  const key = isFailure(error, 'OnnxError') ? KEYS[error.reason ?? 'unknown'] : null
  return key && { title: i18n.t(key), help: i18n.t(`${key}Help`) }
}
