import { readEditPrompt } from '../../common/editor/aiTimeline'

// What the assistant does by itself, where there is no language model. It would rather change nothing than guess.

type Command = { op: string } & Record<string, unknown>
type Clip = ReturnType<typeof readEditPrompt>['clips'][number]

/** Null for what it doesn't know. */
type Rule = (clause: string, clips: Clip[]) => Command[] | null

const COLOURS: [colour: string, names: RegExp][] = [
  ['#ffffff', /white|trắng/],
  ['#000000', /black|đen/],
  ['#ffe14d', /yellow|vàng/],
  ['#ff5470', /red|đỏ/],
  ['#22d3ee', /blue|xanh dương|xanh lam/],
  ['#34d399', /green|xanh lá|xanh/],
  ['#a78bfa', /purple|tím/],
  ['#fb923c', /orange|cam/],
]
const COLOUR_NAMES = COLOURS.map(([, { source }]) => source).join('|')

const OVERLAY_SEC = 4

interface Details {
  color?: string
  offsetY?: number
  animation?: string
  atSec?: number
  durationSec?: number
  isLast?: boolean
}

/** How a text looks and where it stands, as it is said after the text. */
const DETAILS: [said: string, read: (value: string) => Details][] = [
  [
    `(?:in|màu|chữ) (${COLOUR_NAMES})`,
    (name) => ({ color: COLOURS.find(([, names]) => names.test(name))?.[0] }),
  ],
  ['at the end|(?:ở|vào|về) cuối(?: video)?', () => ({ isLast: true })],
  ['at the (?:start|beginning)|(?:ở|vào) đầu(?: video)?', () => ({ atSec: 0 })],
  [
    '(?:at|(?:lúc|ở|từ)(?: giây(?: thứ)?)?) ([\\d.]+) ?(?:s|sec|seconds?|giây)?',
    (sec) => ({ atSec: Number(sec) }),
  ],
  ['(?:for|trong) ([\\d.]+) ?(?:s|sec|seconds?|giây)', (sec) => ({ durationSec: Number(sec) })],
  ['at the top|(?:ở )?(?:phía |bên )?trên(?: cùng)?', () => ({ offsetY: -640 })],
  ['at the bottom|(?:ở )?(?:phía |bên )?dưới(?: cùng)?', () => ({ offsetY: 720 })],
  [
    '(?:that |which )?(?:flies|flying|slides|sliding) in|bay vào|trượt vào',
    () => ({ animation: 'slideUp' }),
  ],
  ['(?:that |which )?(?:pops|popping) (?:in|up)|bung ra', () => ({ animation: 'pop' })],
]

/** Takes the details off the end of what is said, one after the other. */
function splitDetails(said: string, details: Details = {}): { rest: string; details: Details } {
  for (const [form, read] of DETAILS) {
    const found = new RegExp(`(?:^|\\s+)(?:${form})$`, 'i').exec(said)
    if (!found) continue
    const value = (found[1] ?? '').toLowerCase()
    return splitDetails(said.slice(0, found.index), { ...read(value), ...details })
  }
  return { rest: said, details }
}

const ADD = /^(?:add|put|write|show|thêm|chèn|viết|ghi)\s+(.+)$/i
const QUOTED = /^["“'‘](.+)["”'’]$/
const PRICE = /^(?:(?:only|just|from|sale|chỉ|từ)\s+)?[-$]?\d[\d.,]*\s?(?:k|đ|₫|%|\$|usd|vnd|tr)?$/i
const PRESETS: [preset: string, noun: RegExp, usual: string | null][] = [
  ['title', /^(?:(?:a|the)\s+)?(?:title|headline|tiêu đề)(?:\s+|$)/i, 'Tiêu đề'],
  ['caption', /^(?:(?:a|the)\s+)?(?:caption|subtitle|phụ đề)(?:\s+|$)/i, null],
  ['highlight', /^(?:(?:a|the)\s+)?(?:text|words?|price|dòng chữ|chữ|giá)(?:\s+|$)/i, null],
]

/** Only what is surely meant as a text becomes one: "add music" must not write "music" into the video. */
function contentOf(rest: string) {
  const [preset = 'highlight', noun, usual] = PRESETS.find(([, noun]) => noun.test(rest)) ?? []
  const said = noun ? rest.replace(noun, '') : rest
  const content = QUOTED.exec(said)?.[1] ?? (PRICE.test(said) ? said : null)
  return { preset, content: said === '' ? usual : content }
}

const addText: Rule = (clause, clips) => {
  const said = ADD.exec(clause)?.[1]
  if (!said) return null
  const { rest, details } = splitDetails(said)
  const { preset, content } = contentOf(rest)
  if (!content) return null
  const { color, offsetY, animation, isLast, ...told } = details
  const seen = clips.filter(({ kind }) => kind !== 'audio')
  const endSec = Math.max(0, ...(seen.length > 0 ? seen : clips).map((clip) => clip.endSec))
  const wanted = told.durationSec ?? OVERLAY_SEC
  // The last text ends with the video, or that would go on without a picture.
  const durationSec = isLast && endSec > 0 ? Math.min(wanted, endSec) : wanted
  const atSec = isLast ? Math.max(0, endSec - durationSec) : told.atSec
  const style = { color, offsetY }
  return [{ op: 'addText', content, preset, style, animation, atSec, durationSec }]
}

/** Does the same to all clips with a picture. */
const toPictures =
  (said: RegExp, command: Command, kinds = ['video', 'image']): Rule =>
  (clause, clips) =>
    said.test(clause)
      ? clips
          .filter(({ kind }) => kinds.includes(kind))
          .map(({ id }) => ({ ...command, clipId: id }))
      : null

const look = (preset: string, said: string) => {
  const what = '(?:the |all )?(?:colou?rs?|video|picture|it|everything|clips?)'
  const whatVi = '(?:(?:cho )?(?:màu|video|hình|clip)(?: sắc)? )*'
  return toPictures(
    new RegExp(
      `^(?:make ${what} (?:${said})|(?:làm|chỉnh|cho) ${whatVi}(?:${said})(?: hơn| lên)?)$`,
      'i',
    ),
    { op: 'color', preset },
  )
}

const RULES: Rule[] = [
  addText,
  look('warm', 'warmer|warm|ấm'),
  look('cool', 'cooler|cool|colder|lạnh'),
  look('bright', 'brighter|bright|sáng|tươi'),
  look('vivid', 'more vivid|vivid|more colou?rful|rực rỡ'),
  look('soft', 'softer|soft|dịu'),
  look('mono', 'black & white|đen trắng|trắng đen'),
  toPictures(/^(?:fill the (?:frame|screen)|(?:lấp|phủ) đầy (?:khung|màn)(?: hình)?)$/i, {
    op: 'fit',
    mode: 'cover',
  }),
  toPictures(
    /^(?:mute(?: the| all)?(?: videos?| clips?| sound)?|tắt tiếng(?: (?:các |tất cả )?(?:video|clip))?)$/i,
    { op: 'mute', on: true },
    ['video'],
  ),
  (clause) =>
    /^(?:(?:close|remove) (?:the |all )?gaps|dồn khít(?: (?:các |tất cả )?clip)?)$/i.test(clause)
      ? [{ op: 'closeGaps' }]
      : null,
]

/** Between two requests, but not within quotes or a number. */
const BETWEEN =
  /(?:[;\n]|[.,](?!\d)|\s(?:and then|and|then|rồi|và)\s)(?=(?:[^"“”]*["“”][^"“”]*["“”])*[^"“”]*$)/i
const POLITE = /^(?:please|hãy|giúp mình)\s+|\s+(?:please|nhé|giúp mình|đi)$/gi

/** Whoever writes more wants more than these rules can do. */
const LONGEST_REQUEST = 300

type Answer = { commands: Command[] } | { notUnderstood: string }

/** All of what is asked for, or nothing: half of it would surprise the user. */
export function followRules(prompt: string): Answer {
  const { clips, request } = readEditPrompt(prompt)
  if (request.length > LONGEST_REQUEST) return { notUnderstood: `${request.slice(0, 80)}…` }
  const commands: Command[] = []
  const clauses = request.replace(/\bblack and white\b/gi, 'black & white').split(BETWEEN)
  for (const clause of clauses.map((text) => text.trim().replace(POLITE, '')).filter(Boolean)) {
    const found = RULES.map((rule) => rule(clause, clips)).find((result) => result !== null)
    if (!found) return { notUnderstood: clause }
    commands.push(...found)
  }
  return { commands }
}
