import { readEditPrompt } from '../../common/editor/aiTimeline'
import { withoutAccents } from './withoutAccents'

// What the assistant does by itself, where there is no language model. It would rather change nothing than guess.

type Command = { op: string } & Record<string, unknown>
type Clip = ReturnType<typeof readEditPrompt>['clips'][number]

/** Null for what it doesn't know. */
type Rule = (clause: string, clips: Clip[]) => Command[] | null

/** Many people type Vietnamese without some or all of its accents. */
const typed = ({ source, flags }: RegExp) =>
  new RegExp(
    source.replace(/[à-ỹ]/gi, (letter) => `[${letter}${withoutAccents(letter)}]`),
    flags,
  )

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
    (name) => ({ color: COLOURS.find(([, names]) => typed(names).test(name))?.[0] }),
  ],
  [
    'at the end(?: of the video)?|(?:ở|vào|về) cuối(?: video)?|cuối video',
    () => ({ isLast: true }),
  ],
  [
    'at the (?:start|beginning)(?: of the video)?|(?:ngay )?(?:(?:ở|vào|lên) đầu(?: video)?|đầu video)',
    () => ({ atSec: 0 }),
  ],
  ['(?:to|on|in) the video|(?:lên|vào|trên|cho) video', () => ({})],
  [
    '(?:at|lúc|ở|từ|vào) (?=giây|second|[\\d.]+ ?(?:s|giây))(?:(?:giây(?: thứ)?|second) )?([\\d.]+) ?(?:s|sec|seconds?|giây)?',
    (sec) => ({ atSec: Number(sec) }),
  ],
  ['(?:for|trong) ([\\d.]+) ?(?:s|sec|seconds?|giây)', (sec) => ({ durationSec: Number(sec) })],
  ['at the top|(?:ở )?(?:phía |bên )?trên(?: cùng)?', () => ({ offsetY: -640 })],
  ['at the bottom|(?:ở )?(?:phía |bên )?dưới(?: cùng)?', () => ({ offsetY: 440 })],
  [
    '(?:that |which )?(?:flies|flying|slides|sliding) in|bay vào|trượt vào',
    () => ({ animation: 'slideUp' }),
  ],
  ['(?:that |which )?(?:pops|popping) (?:in|up)|bung ra', () => ({ animation: 'pop' })],
]

/** Takes the details off the end of what is said, one after the other. */
function splitDetails(said: string, details: Details = {}): { rest: string; details: Details } {
  for (const [form, read] of DETAILS) {
    const found = typed(new RegExp(`(?:^|\\s+)(?:${form})$`, 'i')).exec(said)
    if (!found) continue
    const value = (found[1] ?? '').toLowerCase()
    return splitDetails(said.slice(0, found.index), { ...read(value), ...details })
  }
  return { rest: said, details }
}

const ADD = typed(/^(?:add|put|write|show|thêm|chèn|viết|ghi)\s+(.+)$/i)
const QUOTED = /^["“'‘](.+)["”'’]$/
const PRICE = typed(
  /^(?:(?:only|just|from|sale|chỉ|từ)\s+)?[-$]?\d[\d.,]*\s?(?:k|đ|₫|%|\$|usd|vnd|tr)?$/i,
)

interface TextNoun {
  preset: string
  noun: RegExp
  /** What it says if nothing follows. */
  usual?: string
  /** Whether the words that follow are the text, also without quotes. */
  takesWords?: true
}

const TEXT_NOUNS: TextNoun[] = [
  {
    preset: 'title',
    noun: typed(/^(?:(?:an?|the)\s+)?(?:title|headline|tiêu đề)(?:\s+|$|(?=:))/i),
    usual: 'Tiêu đề',
    takesWords: true,
  },
  { preset: 'caption', noun: typed(/^(?:(?:a|the)\s+)?(?:caption|subtitle|phụ đề)(?:\s+|$)/i) },
  {
    preset: 'highlight',
    noun: typed(/^(?:(?:a|the|some)\s+)?(?:text|words?|dòng chữ|chữ)(?:\s+|$|(?=:))/i),
    takesWords: true,
  },
  { preset: 'highlight', noun: typed(/^(?:(?:a|the)\s+)?(?:price|giá)(?:\s+|$)/i) },
]

/** After these, nothing but the text comes. */
const SAYING = typed(
  /^(?:(?:(?:that|which)\s+)?(?:says?|reads?)|saying|reading|called|là|(?:với |có )?nội dung(?: là)?)?(?::\s*|\s+)/,
)

const QUOTE = /["“”]/

/** Words that rather tell something of a text than stand in it, wherever they are. */
const INSTRUCTION = typed(
  new RegExp(
    `(?<!\\p{L})(?:${[
      'at|corner|font|colou?r|seconds?|clips?|videos?|screen|frame|bold|bigger|smaller|larger|animations?|effects?',
      'in (?:the|an?|big|large|small)|with (?:an?|the)|(?:on|over|under) (?:the|top)',
      'ở|góc|màu|cỡ|font|phông|hiệu ứng|giây|phút|khung|màn hình|bên (?:trái|phải)|chính giữa|nhấp nháy',
      '(?:to|lớn|nhỏ) (?:hơn|lên)|in đậm',
    ].join('|')})(?!\\p{L})`,
    'iu',
  ),
)

/** The same at the beginning, unless that has a capital letter. */
const DESCRIPTION = typed(
  new RegExp(
    `^(?:${[
      'to|for|about|with|on|in|over|under|that|which|like|from|of|as|and|here|there|again|too|automatically',
      'overlays?|cards?|box(?:es)?|layers?|tracks?|captions?|subtitles?',
      'cho|vào|lên|vô|trên|dưới|về|để|giống|như|theo|của|trong|với|có|bằng|kiểu|chạy|nhảy|bay|động|tự động',
      'đẹp|to|nhỏ|lớn|hay|hấp dẫn|nổi bật|ngắn|khác|gì|này|đó|kia|nào|phù hợp|phụ đề|karaoke|quảng cáo',
      'giới thiệu|mô tả|viền|nền|bóng|đầu|cuối|mở đầu|thu hút|cuốn hút|bắt mắt|ấn tượng|kêu gọi',
      'tên (?:shop|tiệm|quán|cửa hàng|thương hiệu|sản phẩm|của|mình)',
      "(?:(?:my|our|the) )?(?:shop|store|brand|product)(?:[’']s)? name",
    ].join('|')})(?!\\p{L})`,
    'u',
  ),
)

function unquotedText(said: string) {
  const text = said.replace(SAYING, '')
  const isSure = text !== said || !DESCRIPTION.test(text)
  return isSure && !INSTRUCTION.test(text) && !QUOTE.test(text) ? text : undefined
}

/** Only what is surely meant as a text becomes one: "add music" must not write "music" into the video. */
function contentOf(rest: string) {
  const found = TEXT_NOUNS.find(({ noun }) => noun.test(rest))
  const { preset = 'highlight', usual, takesWords } = found ?? {}
  const said = found ? rest.replace(found.noun, '') : rest
  if (said === '') return { preset, content: usual }
  const quoted = QUOTED.exec(said.replace(SAYING, ''))?.[1]
  const price = PRICE.test(said) ? said : undefined
  return { preset, content: quoted ?? price ?? (takesWords && unquotedText(said)) }
}

/** Whether somebody asks for a text and may not have said clearly what it is. */
const isOpenText = (clause: string) => {
  const said = ADD.exec(clause)?.[1] ?? ''
  return (
    !QUOTE.test(said) && TEXT_NOUNS.some(({ noun, takesWords }) => takesWords && noun.test(said))
  )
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
    typed(said).test(clause)
      ? clips
          .filter(({ kind }) => kinds.includes(kind))
          .map(({ id }) => ({ ...command, clipId: id }))
      : null

const look = (preset: string, said: string) => {
  const what = '(?:the |all )?(?:colou?rs?|video|picture|it|everything|clips?)'
  const whatVi = '(?:(?:cho )?(?:màu|video|hình|clip)(?: sắc)? )*'
  return toPictures(
    new RegExp(
      `^(?:(?:make )?(?:${what} )?(?:${said})|(?:(?:làm|chỉnh|cho) )?${whatVi}(?:${said})(?: hơn| lên)?(?: một chút| chút| tí)?(?: (?:màu|video|hình|clip))?)$`,
      'i',
    ),
    { op: 'color', preset },
  )
}

const CLOSE_GAPS = typed(
  /^(?:(?:close|remove) (?:the |all )?gaps|dồn khít(?: (?:các |tất cả )?clip)?)$/i,
)

const RULES: Rule[] = [
  addText,
  look('warm', 'warmer|warm|ấm'),
  look('cool', 'cooler|cool|colder|lạnh'),
  look('bright', 'brighter|bright|sáng|tươi'),
  look('vivid', 'more vivid|vivid|pop|more colou?rful|rực rỡ'),
  look('soft', 'softer|soft|dịu'),
  look('mono', 'black & white|đen trắng|trắng đen'),
  toPictures(/^(?:fill the (?:frame|screen)|(?:lấp|phủ) đầy (?:khung|màn)(?: hình)?)$/i, {
    op: 'fit',
    mode: 'cover',
  }),
  toPictures(
    /^(?:(?:mute|(?:remove|turn off)(?= .*(?:sound|audio)))(?: it| the| all)?(?: original)?(?: videos?| clips?| sound| audio)?|(?:tắt|bỏ) (?:tiếng|âm thanh)(?: gốc)?(?:(?: của)? (?:các |tất cả )?(?:video|clip))?)$/i,
    { op: 'mute', on: true },
    ['video'],
  ),
  (clause) => (CLOSE_GAPS.test(clause) ? [{ op: 'closeGaps' }] : null),
]

/** Between two requests, but not within quotes or a number. */
const BETWEEN = typed(
  /(?:[;\n]|[.,](?!\d)|\s(?:and then|and|then|rồi|và)\s)(?=(?:[^"“”]*["“”][^"“”]*["“”])*[^"“”]*$)/i,
)
const POLITE = typed(/^(?:please|hãy|giúp mình)\s+|\s+(?:please|pls|nhé|nha|giúp mình|đi)$/gi)

/** Whoever writes more wants more than these rules can do. */
const LONGEST_REQUEST = 300

/** What the user does by hand, and is told how. */
const BY_HAND = {
  undo: typed(
    /^(?:undo|revert|(?:put|change) it back|hoàn tác|quay lại|(?:làm|để|trả|sửa) (?:về|lại)? ?như (?:cũ|trước|lúc nãy|ban đầu))(?:\s|$)/i,
  ),
  subtitles: typed(
    /^(?:(?:add|make|create|generate) (?:the |auto )?(?:subtitles|captions)|(?:thêm|tạo|làm|chèn|gắn) phụ đề)(?: tự động| cho video)?$/i,
  ),
  music: typed(
    /^(?:add (?:some |a )?(?:background )?(?:music|song)|(?:thêm|chèn|lồng|ghép|có) nhạc)(?: nền)?(?: cho video| vào video)?$/i,
  ),
  text: typed(
    new RegExp(
      `^${[
        '(?:(?:no|không) )?(?:(?:make|change|delete|remove|đổi|sửa|cho|làm|xoá|xóa|bỏ) )?',
        '(?:(?:(?:the |this )?(?:text|title)|it|chữ|tiêu đề|nó)(?: này| đó)?(?: |$))?',
        `(?:(?:(?:to|in|sang|thành|màu) )*(?:${COLOUR_NAMES}|bigger|smaller|(?:to|nhỏ) (?:hơn|lên)))?`,
      ].join('')}$`,
      'i',
    ),
  ),
}

type ByHand = keyof typeof BY_HAND

type Answer =
  { commands: Command[] } | { byHand: ByHand } | { notUnderstood: string; needsQuotes?: boolean }

function clausesOf(request: string) {
  const clauses: string[] = []
  for (const part of request.replace(/\bblack and white\b/gi, 'black & white').split(BETWEEN)) {
    const clause = part.trim().replace(POLITE, '')
    // As in: add 99k, at the end, in red.
    const isDetail = splitDetails(clause).rest === ''
    const last = isDetail ? clauses.pop() : undefined
    clauses.push(last ? `${last} ${clause}`.trim() : clause)
  }
  return clauses.filter(Boolean)
}

/** All of what is asked for, or nothing: half of it would surprise the user. */
export function followRules(prompt: string): Answer {
  const { clips, request } = readEditPrompt(prompt.normalize())
  if (request.length > LONGEST_REQUEST) return { notUnderstood: `${request.slice(0, 80)}…` }
  const commands: Command[] = []
  const clauses = clausesOf(request)
  for (const clause of clauses) {
    const found = RULES.map((rule) => rule(clause, clips)).find((result) => result !== null)
    if (!found) {
      const byHand = (Object.keys(BY_HAND) as ByHand[]).find((what) => BY_HAND[what].test(clause))
      if (byHand) return { byHand }
      // A text may go on behind what looks like the end of a request.
      return { notUnderstood: clause, needsQuotes: clauses.some(isOpenText) }
    }
    commands.push(...found)
  }
  return { commands }
}
