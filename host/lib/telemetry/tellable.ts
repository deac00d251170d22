import { VIDEO_EXTENSIONS } from '../../../common/media'

const WORD = /^[\w.-]{1,80}$/

/** The texts that a report may hold. The application chooses all of them, and its user none. */
const TEXTS = new Map<string, Pick<RegExp, 'test'>>([
  ['error_code', WORD],
  ['error_key', WORD],
  ['input_ext', { test: (text: string) => VIDEO_EXTENSIONS.includes(text) }],
  ['job_id', WORD],
  ['language', WORD],
  ['mode', WORD],
  ['onnx_load_failure', WORD],
  ['present_markers', WORD],
  ['problem', WORD],
  ['step_names', WORD],
  ['when_to_post', WORD],
])

/** Leaves out of a report's properties what may be the user's: every text that isn't known. */
export function tellable(props: Record<string, unknown>) {
  const isTellable = ([name, value]: [string, unknown]) =>
    typeof value === 'number' ||
    typeof value === 'boolean' ||
    (value != null && [value].flat().every((text) => TEXTS.get(name)?.test(String(text))))
  return Object.fromEntries(Object.entries(props).filter(isTellable))
}

/** The part of a path that is the same on every computer, with line and column. */
const OWN_PLACE =
  /^ +at .*[/\\]((?:node_modules|host|common|service|ui|assets)[/\\][\w@./\\-]+:\d+:\d+)\)?$/gm

/** The places in the application's own code that a stack names, such as "host/main.ts:12:3". */
export const placesIn = (stack = '') =>
  Array.from(stack.matchAll(OWN_PLACE), ([, place = '']) => place.replaceAll('\\', '/'))
