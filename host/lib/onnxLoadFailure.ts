import { inspect } from 'node:util'
import type { HostFailures } from '../../common/errors'

/** How the systems word it when the library for models can't be loaded. */
const LOAD_FAILURES: [RegExp, HostFailures['OnnxError']][] = [
  [/dynamic link library|initialization routine/i, 'vcredist_missing'],
  [/cannot run %1|not a valid win32|bad image/i, 'binary_corrupt'],
  [/cannot find module|no such file/i, 'binary_missing'],
  // Windows says in its own language that it lacks what the library needs.
  [/\\(win32|sherpa-onnx-win)\b.*ERR_DLOPEN_FAILED/s, 'vcredist_missing'],
]

export function classifyOnnxLoadFailure(thrown: unknown) {
  const text = inspect(thrown) // with all its causes
  return LOAD_FAILURES.find(([words]) => words.test(text))?.[1] ?? 'unknown'
}
