/** Each is applied to the whole text, and may leave digits to those that follow. */
export type Rule = [pattern: RegExp, reading: string | ((...match: string[]) => string)]

type Words = Record<string, string>
type ReadDigits = (digits: string) => string

/** The most digits that n2words has Vietnamese names for. */
const LONGEST_NUMBER = 15

const digitByDigit =
  (cardinal: ReadDigits): ReadDigits =>
  (row) =>
    (row.match(/\d/g) ?? []).map((digit) => cardinal(digit)).join(' ')

export const numbers = (cardinal: ReadDigits): Rule => [
  /\d+/g,
  (digits) =>
    /^0\d/.test(digits) || digits.length > LONGEST_NUMBER
      ? digitByDigit(cardinal)(digits)
      : cardinal(digits),
]

/** Finds words in capitals as well, but no single letters: 2 M are no metres. */
function finder(words: Words) {
  const known = new Map(Object.entries(words))
  return (word: string) =>
    known.get(word) ?? (word.length > 1 ? known.get(word.toLowerCase()) : undefined)
}

function lookUp(pattern: RegExp, words: Words): Rule {
  const find = finder(words)
  return [pattern, (match) => find(match) ?? match]
}

export const abbreviations = (words: Words): Rule => lookUp(/(?:\p{L}\.){2,}|\p{L}+/gu, words)

/** After some words they are dates. */
export const fractions = (words: Words): Rule =>
  lookUp(
    /(?<![\d/]|(?:ngày|đến|từ|hết|tới|trước|lễ|on|until|till|by|from|to) )\d\d?\/\d(?![\d/]| (?:đến|to) \d)/gi,
    words,
  )

/** What stands in brackets is for more than one. */
export function units(words: Words): Rule {
  const find = finder(words)
  return [
    /((?<!\d[.,]?)\d+(?:[.,]\d+)* ?|(?<!\p{L})(?:một|mỗi|per) )(\p{L}+|[%₫$€£°])/gu,
    (match, start, unit) => {
      const amount = start.trimEnd()
      const isOne = amount === '1' || amount === 'per'
      const name = find(unit)?.replace(/\((.*)\)/, isOne ? '' : '$1')
      return name ? `${amount} ${name}` : match
    },
  ]
}

export function addresses(words: Words): Rule {
  const find = finder(words)
  const host = String.raw`[\p{L}\d](?:[_.@-]?[\p{L}\d]){0,60}`
  const known = String.raw`${host}\.(?:(?:com|net|org|vn)(?![\p{L}\d])|(?:me|ly|ee)(?=/))`
  const start = String.raw`(?:(?<=//)${host}|www\.${host}|@${host}|${known})`
  return [
    new RegExp(String.raw`(?<![\p{L}\d])(?:https?://)?(${start}(?:/[^\s,;]*[\p{L}\d/])?)`, 'giu'),
    (_, address) =>
      (address.match(/[\p{L}\d]+|./gu) ?? []).map((part) => find(part) ?? part).join(' '),
  ]
}

export const plainText: Rule[] = [
  [/[\u00a0\u202f\uff01-\uff5e\u{1d400}-\u{1d7ff}]/gu, (letter) => letter.normalize('NFKC')],
  [/\ufe0f?\u20e3/gu, ''], // the frame around a digit
  // Emoji, with what joins or colours them
  [/ ?(?:[\p{Emoji_Presentation}\p{Extended_Pictographic}]\p{DI}*)+ ?/gu, ' '],
  [/#(?=\p{L})/gu, ''],
]

/** Phone and account numbers. */
export const rowsOfDigits = (cardinal: ReadDigits): Rule[] => [
  [/(?<=\p{L})(?=\d{8}|0\d{2})|(?<=\d{3}[ .-]?\d{3})(?=\p{L})/gu, ' '],
  ...[
    /(?<!\d[.,]?)(?:0[35789]|84[ .-]?[35789]|02\d|\(02\d\) ?)(?:[ .-]?\d){8}(?!\d)/gu,
    /(?<!\d[.,]?)1[89]00[ .-]?(?!0000)\d{4}(?:\d\d)?(?!\d)/gu,
    /(?<!\d[.,]?)(?:1[ .-])?(?:\(\d{3}\) ?|\d{3}[ .-])\d{3}[ .-]\d{4}(?!\d)/gu,
    /(?<!\d[.,]?)\d{4}(?:[ .-]\d{4}){2,}(?!\d)/gu,
    /(?<![$€£]|\d[.,]?)\d{10,}(?![.,]?\d| ?[đ₫](?!\p{L}))/gu,
  ].map((pattern): Rule => [pattern, (row) => digitByDigit(cardinal)(row)]),
]

/** Sale 11.11 is no decimal. */
export const saleDays: Rule = [
  /(?<!\d[.,]?)(\d\d?)\.\1(?:(?= (?:sale|deal))|(?<=(?:sale|deal) \d+\.\d+)(?![\p{L}\d%]))/giu,
  '$1 $1',
]

/** 36,37,38 or 90-60-90 */
export const lists: Rule = [
  /(?<!\d[.,-]?)\d+([,-])\d+(?:\1\d+)+/g,
  (list, mark) => list.replaceAll(mark, ', '),
]

export const ranges = (to: string): Rule[] => [
  [/(?<![\p{L}\d-])(\d?X*[SML]) ?[-–] ?(?=\d?X*[SML](?![\p{L}\d-]))/gu, `$1 ${to} `],
  // With spaces around the dash both ends have the same unit, unlike "50k - 2 cái".
  [/(\d)( ?\p{L}{1,5}|%)?(?:[-–~]| [-–~] (?=\d[\d.,]*\2))(?=\d)/gu, `$1$2 ${to} `],
]

/** 8h30 or 19:30 */
export const CLOCK_TIME = /(?<![\d:.,])(\d\d?)[h:]([0-5]\d)(?![\d:])/g

/** M/L/XL */
export const choices: Rule = [/(?<=[\p{L}\d]) ?\/ ?(?=[\p{L}\d])/gu, ', ']

export const signs: Rule[] = [
  [/(?<!\d)([$€£]) ?(\d+(?:[.,]\d+)*)/g, '$2$1'],
  [/(?<=\d ?[%₫$€£°])(?=[\p{L}\d])/gu, ' '],
]

export const between = (sign: RegExp, word: string): Rule => [
  new RegExp(String.raw`(?<=[\p{L}\d]) ?${sign.source} ?(?=[\p{L}\d])`, 'gu'),
  ` ${word} `,
]

/** 2+1, 30ml + 50g, 18+ */
export const plus = (word: string): Rule[] => [
  between(/\+/, word),
  [/(?<=\d[\p{L}%]?)\++/gu, ` ${word}`],
]

/** 50x70cm, 10 viên x 5 */
export const times = (word: string): Rule => [
  /(?<=\d(?: ?[cm]?m)?) ?[x×] ?(?=\d)|(?<=\d ?\p{L}{1,5}) [x×] (?=\d)/giu,
  ` ${word} `,
]

export const lettersApart: Rule = [/(?<=\p{L})(?=\d)|(?<=\d)(?=\p{L})/gu, ' ']
