/*
 * Turns the figures, signs and abbreviations of a Vietnamese text into words, by an ordered list
 * of patterns with their replacements. The same characters can mean several things, as 12/5 can be
 * a house or a day, so the rules that need a telling word nearby run before the general ones.
 * Dates and grouped thousands are settled before ranges and decimals, units follow once the
 * amounts are plain digits, and the last rule spells out the numbers that are left.
 */
import { toCardinal } from 'n2words/vi-VN'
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

/**
 * Where tens follow a thousand, million or billion directly, "lẻ" gives way to "không trăm": 1015
 * is "một nghìn không trăm mười lăm". 2005 keeps its "lẻ", as a single digit follows. The pattern
 * changes the first such place in a number.
 */
const cardinal = (digits: string) =>
  toCardinal(digits).replace(/(?<=nghìn|triệu|tỷ) lẻ (?=mười|\S+ mươi)/, ' không trăm ')

/** As in "Địa chỉ: 12/5 Nguyễn Trãi". But "cả nhà" are those who listen, and what follows is a day. */
const HOUSE_NUMBER =
  /(?<=(?<!\p{L})(?:địa chỉ(?: \p{L}+:)?|số|hẻm|ngõ|ngách|kiệt|(?<!(?:cả|tận|tại|về) )nhà):? ?)\d+(?:\/\d+)+/giu

/**
 * Several rules prepare digits for later ones. 1.299K loses its dot and is 1299K, then a k after
 * four digits becomes 000, which gives 1299000. In 1tr2 the 2 is padded to 200 and 000 is added,
 * which gives 1200000. A separator before three digits groups thousands, while the one in 3.5
 * stays until it is read as "phẩy". Fractions must precede the rule for day and month, since 1/2
 * fits both; after "ngày" the fraction pattern steps aside, and 1/2 becomes "1 tháng 2".
 */
export const vietnamese: Rule[] = [
  ...plainText,
  addresses({
    www: 'vê kép vê kép vê kép',
    vn: 'vi en',
    '.': 'chấm',
    '/': 'gạch chéo',
    '@': 'a còng',
    '-': 'gạch ngang',
    _: 'gạch dưới',
  }),
  [/(?<![\p{L}\d] ?)\+(?=\d)/gu, 'cộng '],
  ...rowsOfDigits(cardinal),

  // Before it looks like a date
  [HOUSE_NUMBER, (number) => number.replaceAll('/', ' trên ')],

  // Dates with dashes and dots, before they look like ranges and decimals
  [/(?<!\d)0?(\d\d?)([/.-])0?(1[0-2]|[1-9])\2(20\d\d|\d\d)(?!\d)/g, '$1 tháng $3 năm $4'],
  [
    /(?<=(?:ngày|lễ) )0?([12]\d|3[01]|[1-9])[.-]0?(1[0-2]|[1-9])(?![\d%/]| (?:lần|viên|buổi|bữa|tháng))/gi,
    '$1 tháng $2',
  ],
  // 20-11 is a date, 10-15 is a range
  [
    /(?<![\p{L}\d.,/:-])([12]\d|3[01]|[1-9])-(1[0-2]|[1-9])(?![\p{L}\d%/:-]|[.,]\d)/gu,
    (match, day, month) => (Number(day) > Number(month) ? `${day} tháng ${month}` : match),
  ],

  // 1.250.000 or 1,250,000
  [/(?<!\d[.,]?)[1-9]\d*(?:[.,]\d{3})+(?!\d)/g, (number) => number.replace(/\D/g, '')],
  saleDays,
  lists,
  [/(?<=size \d\d),(?=\d\d)/gi, ', '],
  [/(?<=(?:combo|set|gói|mẫu|loại) \d) [-–] (?=\d)/gi, ', '],
  ...ranges('đến'),
  [/(?<!\p{L})T([2-7]) ?[-–] ?T([2-7])(?!\d)/gu, 'thứ $1 đến thứ $2'],
  [/(?<!\p{L})T([2-7]) ?[-–] ?CN(?!\p{L})/gu, 'thứ $1 đến chủ nhật'],

  // Dates and times
  [/(?:tháng )?(?<![\d/])0?(1[0-2]|[1-9])\/(20\d\d)(?!\d)/gi, 'tháng $1 năm $2'],
  [/(\d[.,]\d|\d(?=\/(?:5|10) (?:sao|điểm|khách|người)))\/(?=\d)/g, '$1 trên '],
  [/(?<=\d{3})\/(?=\d)/g, ' trên '], // of a house
  fractions({
    '24/7': '24 trên 7',
    '1/2': 'một phần hai',
    '1/3': 'một phần ba',
    '2/3': 'hai phần ba',
    '1/4': 'một phần tư',
    '3/4': 'ba phần tư',
  }),
  [/(?<![\d/])0?([12]\d|3[01]|[1-9])\/0?(1[0-2]|[1-9])(?![\d/])/g, '$1 tháng $2'],
  [
    CLOCK_TIME,
    (_, hour, minute) =>
      minute === '00' ? `${hour} giờ` : `${hour} giờ ${minute.replace(/^0(.)/, '$1 phút')}`,
  ],

  // Amounts
  [
    /(?<!\d)(\d{1,3})tr(\d{1,3})k?(?![\p{L}\d])/giu, // 1tr2
    (_, millions, rest) => `${millions}${rest.padEnd(3, '0')}000`,
  ],
  [/(?<=\d{4}) ?k(?!\p{L})/giu, '000'],
  [/(?<![\d.,])([248])K(?!\p{L})/gu, '$1 ca'], // of screens
  [/(\d ?(?:\p{Ll}+|K|VNĐ|VND|₫)\d?) ?\/ ?(?=\p{Ll})/gu, '$1 một '], // 50k/cái
  choices,
  ...signs,
  [/~ ?(?=\d)/g, 'khoảng '],
  [/(?<=giảm )-(?=\d)/gi, ''],
  [/(?<![\p{L}\d])-(?=\d[\d.,]* ?%)/gu, 'giảm '],
  [/(?<![\p{L}\d])-(?=\d+ ?(?:°|độ))/gu, 'âm '],
  ...plus('cộng'),
  times('nhân'),
  [/(?<![\p{L}\d])x(?=\d)/gu, 'nhân '],
  [/(?<=\d) ?m²|(?<=\d\d) ?m2(?!\d)/g, ' mét vuông'], // 1m2 is a length
  [/(?<=(?<!\d)\d\d?)p(?!\p{L})/gu, ' phút'],
  [/(?<=(?<!\d|iPhone ?)\d\d?)s(?!\p{L})/gu, ' giây'],
  units({
    k: 'nghìn',
    K: 'nghìn',
    tr: 'triệu',
    đ: 'đồng',
    Đ: 'đồng',
    '₫': 'đồng',
    vnđ: 'đồng',
    vnd: 'đồng',
    $: 'đô la',
    usd: 'đô la',
    '€': 'ơ rô',
    '%': 'phần trăm',
    '°': 'độ',
    h: 'giờ',
    g: 'gam',
    gr: 'gam',
    kg: 'ki lô gam',
    mm: 'mi li mét',
    cm: 'xăng ti mét',
    m: 'mét',
    km: 'ki lô mét',
    ml: 'mi li lít',
    l: 'lít',
    L: 'lít',
  }),

  // Words
  [/(?<!\p{L})TP\.? ?HCM(?!\p{L})/giu, 'thành phố Hồ Chí Minh'],
  [/(?<!\p{L})T[Pp]\. ?(?=\p{Lu})/gu, 'thành phố '],
  [/(?<!\p{L})Q\. ?(?=\p{Lu}|\d)|(?<=, )Q(?=\d)/gu, 'quận '],
  [/(?<!\p{L})P\. ?(?=\d)/gu, 'phường '],
  [/(?:#|(?<!\p{L})No\. ?)(?=\d)/gu, 'số '],
  abbreviations({
    KM: 'khuyến mãi',
    CTKM: 'chương trình khuyến mãi',
    FS: 'free ship',
    freeship: 'free ship',
    COD: 'xi ô đi',
    ib: 'inbox',
    sđt: 'số điện thoại',
    sp: 'sản phẩm',
    vs: 'với',
    vd: 'ví dụ',
    'v.v.': 'vân vân.',
    HCM: 'Hồ Chí Minh',
    HN: 'Hà Nội',
    vnd: 'đồng',
    vnđ: 'đồng',
  }),
  between(/&/, 'và'),
  [/ ?= ?(?=\d)/g, ' bằng '],

  lettersApart,
  [/(?<=(?:tháng|thứ) )4(?!\d)/gi, 'tư'],
  [/(?<=\d)[.,](?=\d)/g, ' phẩy '],
  numbers(cardinal),
]
