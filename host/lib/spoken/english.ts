/*
 * Turns the figures, signs and abbreviations of an English text into words, by an ordered list of
 * patterns with their replacements. A rule sees what the ones before it have left, so the order
 * decides how a number is read: addresses and phone numbers go first, then dates, ranges, times,
 * amounts and units, and the last rule spells out the digits that remain. What both languages
 * share is imported, while month names, ordinals and dollar amounts are handled here.
 */
import { toCardinal, toCurrency, toOrdinal } from 'n2words/en-US'
import {
  abbreviations,
  addresses,
  between,
  CLOCK_TIME,
  choices,
  fractions,
  lettersApart,
  lists,
  numbers,
  plainText,
  plus,
  type Rule,
  ranges,
  rowsOfDigits,
  saleDays,
  signs,
  times,
  units,
} from './rules'

const cardinal = (digits: string) => toCardinal(digits)

const MONTHS = [
  ...['January', 'February', 'March', 'April', 'May', 'June'],
  ...['July', 'August', 'September', 'October', 'November', 'December'],
]
/**
 * Matches the first three letters of a month, alone, with the rest of the name or with a t, so
 * Sep, Sept and September all fit. The rules that use it ignore no case, which keeps the verb
 * "may" out of the dates.
 */
const MONTH = `(?:${MONTHS.map((name) => `${name.slice(0, 3)}(?:${name.slice(3)}|t)?`).join('|')})`
/**
 * Captures a day from 1 to 31 without a leading zero. As a group it takes a place among the
 * arguments of the callbacks below.
 */
const DAY = '([12]\\d|3[01]|[1-9])'

/**
 * Three letters are enough to tell the twelve months apart, so short and full names both find the
 * full one: "Sept" and "3" give "September third".
 */
const named = (month: string, day: string) =>
  `${MONTHS.find((name) => name.startsWith(month.slice(0, 3)))} ${toOrdinal(day)}`

/**
 * Keep the order in mind when adding a rule. In $10-$20 the range rule drops the first dollar sign
 * and leaves "10 to $20", the currency rule makes "twenty dollars" of the end, and the last rule
 * reads the 10. With the currency rule first, both ends would name dollars.
 */
export const english: Rule[] = [
  ...plainText,
  addresses({
    www: 'W W W',
    vn: 'V N',
    '.': 'dot',
    '/': 'slash',
    '@': 'at',
    '-': 'dash',
    _: 'underscore',
  }),
  [/(?<![\p{L}\d] ?)\+(?=\d)/gu, 'plus '],
  ...rowsOfDigits(cardinal),

  // Dates with names and years, before these look like other numbers
  [new RegExp(`(${MONTH}\\.? \\d\\d?) ?[-–] ?(?=\\d\\d?(?![\\d%])|${MONTH})`, 'g'), '$1 to '],
  [
    new RegExp(`(?<!\\p{L})(${MONTH})\\.? ${DAY}(?:st|nd|rd|th)?(?![\\p{L}\\d%]|[.,:]\\d)`, 'gu'),
    (_, month, day) => named(month, day),
  ],
  [
    new RegExp(`(?<![\\d.,])${DAY}(?:st|nd|rd|th)? (${MONTH})(?!\\p{L})`, 'gu'),
    (_, day, month) => named(month, day),
  ],
  [/(?<=(?<![\d/])\d\d?\/\d\d?)\/(20\d\d|\d\d)(?![\d/])/g, ', $1'],
  [/(?<![$€£×x\d]|\d[.,])(19|20)([1-9]\d)(?![.,]?\d)/g, '$1 $2'], // 2026

  // 1,250, and prices in dong such as 50.000
  [
    /(?<!\d[.,]?)[1-9]\d*(?:(?:,\d{3})+|(?:\.\d{3})*\.\d00)(?!\d)/g,
    (number) => number.replace(/\D/g, ''),
  ],
  saleDays,
  lists,
  [/\$(\d+(?:\.\d+)?)(?:-\$?| - \$)(?=\d)/g, '$1 to $$'],
  ...ranges('to'),

  // Dates and times
  [/(\d[.,]\d|(?<![\d/])(?:5(?=\/5)|10(?=\/10)))\/(?=\d)/g, '$1 out of '],
  [/(?<=\d) 1\/2(?![\d/])/g, ' and a half'],
  fractions({
    '24/7': '24 7',
    '1/2': 'half',
    '1/3': 'one third',
    '2/3': 'two thirds',
    '1/4': 'one quarter',
    '3/4': 'three quarters',
  }),
  [
    /(?<![\d/])0?([1-9]\d?)\/0?([1-9]\d?)(?![\d/])/g,
    (match, first, second) => {
      // The month comes first unless that number is above 12, so 11/20 and 20/11 both give
      // November twentieth.
      const [month, day] = Number(first) > 12 ? [second, first] : [first, second]
      const name = MONTHS[Number(month) - 1]
      // 13/14 finds no month and 2/45 no day, so they stay as they are, and the choices rule later
      // makes "13, 14" of the first.
      return name && Number(day) <= 31 ? named(name, day) : match
    },
  ],
  [/(?<=\d) ?([ap])(?:m(?!\p{L})|\.m\.)/giu, (_, half) => ` ${half.toUpperCase()}M`],
  [/(?<=[AP]M) ?[-–] ?(?=\d)/g, ' to '],
  [/:00(?= [AP]M)/g, ''],
  [
    CLOCK_TIME,
    (_, hour, minute) =>
      minute === '00' ? `${hour} o'clock` : `${hour} ${minute.replace(/^0/, 'oh ')}`,
  ],

  // Amounts
  [/(\d ?\p{Ll}*) ?\/ ?(?=\p{Ll})/gu, '$1 per '],
  choices,
  [/(?<![\p{L}\d])-(\d+(?:\.\d+)? ?%|\$\d+(?:\.\d+)?)(?: off)?/gu, '$1 off'],
  [/(?<!\d[.,]?)(\d+(?:\.\d+)?) ?(?:USD|\$(?! ?\d))|USD ?(?=\d)/g, '$$$1'],
  [/\$ ?(\d+(?:\.\d+)?) ?(?:k|thousand)(?!\p{L})/giu, '$1 thousand dollars'],
  [/\$ ?(\d+(?:\.\d+)?) ?(?:m|million)(?!\p{L})/giu, '$1 million dollars'],
  [/\$ ?(\d+(?:\.\d+)?) ?(?:b|billion)(?!\p{L})/giu, '$1 billion dollars'],
  [/\$ ?(\d{1,15}(?:\.\d\d?)?)(?!\p{L}|[.,]?\d)/gu, (_, amount) => toCurrency(amount)],
  ...signs,
  [/~ ?(?=\d)/g, 'about '],
  [/(?<![\p{L}\d])-(?=\d+ ?°)/gu, 'minus '],
  ...plus('plus'),
  times('by'),
  [/(?<![\p{L}\d])x(?=\d)/gu, 'times '],
  [/(?<![\d.,])([248])K(?!\p{L})/gu, '$1 kay'], // of screens
  [/(?<=\d)['’](\d\d?)["”]/g, ' foot $1'],
  [/(?<!\d)([2-9]0)s(?!\p{L})/gu, (_, years) => toCardinal(years).replace('y', 'ies')],
  units({
    k: 'thousand',
    K: 'thousand',
    M: 'million',
    x: 'times',
    đ: 'dong',
    '₫': 'dong',
    vnđ: 'dong',
    vnd: 'dong',
    $: 'dollar(s)',
    '€': 'euro(s)',
    '£': 'pound(s)',
    '%': 'percent',
    '°': 'degree(s)',
    h: 'hour(s)',
    hr: 'hour(s)',
    min: 'minute(s)',
    g: 'gram(s)',
    kg: 'kilogram(s)',
    oz: 'ounce(s)',
    lb: 'pound(s)',
    lbs: 'pounds',
    ft: 'feet',
    mm: 'millimeter(s)',
    cm: 'centimeter(s)',
    m: 'meter(s)',
    km: 'kilometer(s)',
    ml: 'milliliter(s)',
    l: 'liter(s)',
    L: 'liter(s)',
  }),

  // Words
  [/(?<!\p{L})TP\.? ?HCM(?!\p{L})/giu, 'Ho Chi Minh City'],
  [/(?:#|(?<!\p{L})No\. ?)(?=\d)/gu, 'number '],
  [/(?<!\p{L})vs(?:\.|(?!\p{L}))/gu, 'versus'],
  abbreviations({ 'e.g.': 'for example', 'i.e.': 'that is', COD: 'C O D', vnd: 'dong' }),
  between(/&/, 'and'),
  [/ ?= ?(?=\d)/g, ' equals '],

  [/(?<!\d)([1-9]\d{0,14})(?:st|nd|rd|th)(?!\p{L})/giu, (_, digits) => toOrdinal(digits)],
  lettersApart,
  [/(?<=\d)\.(\d+)/g, (_, digits) => ` point ${Array.from(digits).join(' ')}`],
  numbers(cardinal),
]
