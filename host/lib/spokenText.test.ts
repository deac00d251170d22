/*
 * Compares whole sentences with their expected readings, because the rules act on each other's
 * results and a rule that is right alone can spoil what a later one needs. The first two tables
 * cover Vietnamese and English. The other two hold for both languages: ordinary prose must come
 * out unchanged, and long monotonous input must still be read to its end. A changed or moved rule
 * should be tried against all four.
 */
import { expect, test } from 'vitest'
import { spokenText } from './spokenText'

// The rows put forms side by side that look alike but read differently. "hạn 20-11" is a date, as
// 20 is above 11 and there is a month 11, while "10-15 ngày" is a range, as there is no month 15.
// 123/4 is a house because of its three digits, 12/5 because of "hẻm" or "địa chỉ" before it, yet
// 8/3 after "cả nhà" is a day.
test.each([
  [
    'Váy 50.000 đ, giảm 20 % đến 20/11',
    'Váy năm mươi nghìn đồng, giảm hai mươi phần trăm đến hai mươi tháng mười một',
  ],
  [
    'Loại 1 50k, loại 2 1tr2, loại 3 1,5tr, loại 4 1.299K!',
    'Loại một năm mươi nghìn, loại hai một triệu hai trăm nghìn, loại ba một phẩy năm triệu, loại bốn một triệu hai trăm chín mươi chín nghìn!',
  ],
  [
    '1.250.000 VNĐ, 1,250,000đ, 99.000\u00a0₫, $19.99, 20 USD',
    'một triệu hai trăm năm mươi nghìn đồng, một triệu hai trăm năm mươi nghìn đồng, chín mươi chín nghìn đồng, mười chín phẩy chín mươi chín đô la, hai mươi đô la',
  ],
  [
    'Sale 11.11, lễ 30/4 - 1/5, hạn 20-11, 05/09/2026',
    'Sale mười một mười một, lễ ba mươi tháng tư đến một tháng năm, hạn hai mươi tháng mười một, năm tháng chín năm hai nghìn không trăm hai mươi sáu',
  ],
  [
    'Mở cửa 9h-21h, T2-CN. Live 19:30, 8h05, 24/7',
    'Mở cửa chín giờ đến hai mươi mốt giờ, thứ hai đến chủ nhật. Live mười chín giờ ba mươi, tám giờ năm phút, hai mươi bốn trên bảy',
  ],
  [
    'Kem 250ml nặng 3.5kg, vải 1,5 m, khung 50x70cm, cao 1m65',
    'Kem hai trăm năm mươi mi li lít nặng ba phẩy năm ki lô gam, vải một phẩy năm mét, khung năm mươi nhân bảy mươi xăng ti mét, cao một mét sáu mươi lăm',
  ],
  [
    'Size M/L/XL, S-XL, 36-42, còn 2 M. Giao 10-15 ngày',
    'Size M, L, XL, S đến XL, ba mươi sáu đến bốn mươi hai, còn hai M. Giao mười đến mười lăm ngày',
  ],
  [
    'Mua 1 tặng 1, combo 2+1, x2 quà, -30%, giảm 1/2 giá, GIẢM50%OFF',
    'Mua một tặng một, combo hai cộng một, nhân hai quà, giảm ba mươi phần trăm, giảm một phần hai giá, GIẢM năm mươi phần trăm OFF',
  ],
  [
    'Sđt 0912 345 678 - 0912.345.678, hotline 1900 1234',
    'số điện thoại không chín một hai ba bốn năm sáu bảy tám - không chín một hai ba bốn năm sáu bảy tám, hotline một chín không không một hai ba bốn',
  ],
  [
    'Shop #1 ở 123/4 Lê Lợi, P.5, Q.1, TP.HCM',
    'Shop số một ở một trăm hai mươi ba trên bốn Lê Lợi, phường năm, quận một, thành phố Hồ Chí Minh',
  ],
  [
    'Sale ngày 10-12/12, từ ngày 1-3/1, ngày 10-12 tháng 12, ngày 8-3',
    'Sale ngày mười đến mười hai tháng mười hai, từ ngày một đến ba tháng một, ngày mười đến mười hai tháng mười hai, ngày tám tháng ba',
  ],
  [
    'Địa chỉ: 12/5 Nguyễn Trãi, hẻm 25/7/12 Lê Lợi, địa chỉ shop:12/5. Chúc cả nhà 8/3 vui vẻ',
    'Địa chỉ: mười hai trên năm Nguyễn Trãi, hẻm hai mươi lăm trên bảy trên mười hai Lê Lợi, địa chỉ shop:mười hai trên năm. Chúc cả nhà tám tháng ba vui vẻ',
  ],
  [
    'Deal 9.9, 199k, 350.000đ ❤️ (#sale🔥🔥hot #2) 👨‍👩‍👧 1️⃣0️⃣',
    'Deal chín chín, một trăm chín mươi chín nghìn, ba trăm năm mươi nghìn đồng (sale hot số hai) mười',
  ],
  [
    'KM lớn & FS, ship COD, ib @shop hoặc www.shop.vn/sale.',
    'khuyến mãi lớn và free ship, ship xi ô đi, inbox a còng shop hoặc vê kép vê kép vê kép chấm shop chấm vi en gạch chéo sale.',
  ],
  [
    '50k/cái, 25.000đ/kg, ngày 2-3 lần. Váy 50k - 2 màu',
    'năm mươi nghìn một cái, hai mươi lăm nghìn đồng một ki lô gam, ngày hai đến ba lần. Váy năm mươi nghìn - hai màu',
  ],
  [
    '1015, 2005, 21, 104 và 0,05',
    'một nghìn không trăm mười lăm, hai nghìn lẻ năm, hai mươi mốt, một trăm lẻ bốn và không phẩy không năm',
  ],
])('reads in Vietnamese: %s', (text, spoken) => {
  expect(spokenText(text, 'vi')).toBe(spoken)
})

// 20/11/2026 passes three rules: the year is split off as "20/11, 2026", then cut into 20 and 26,
// and the rest becomes November twentieth. Prices in dong are read here too, so 50.000 is fifty
// thousand, whereas 1.25 kg keeps its decimal point.
test.each([
  [
    "I'm selling 1,000 for $19.99, not $1,250!",
    "I'm selling one thousand for nineteen dollars and ninety-nine cents, not one thousand two hundred fifty dollars!",
  ],
  [
    '50.000 đ, 1,250,000đ, $10-$20, $1.5 million',
    'fifty thousand dong, one million two hundred fifty thousand dong, ten to twenty dollars, one point five million dollars',
  ],
  [
    'Nov 20 - Dec 2, 11/20, 20/11/2026, 3rd May, since 1999',
    'November twentieth to December second, November twentieth, November twentieth, twenty twenty-six, May third, since nineteen ninety-nine',
  ],
  [
    'Open 9am - 9:30 p.m., 8:00, 8:05, 24/7',
    "Open nine AM to nine thirty PM, eight o'clock, eight oh five, twenty-four seven",
  ],
  [
    '1 kg, 1.25 kg, 50x70cm, $5/month, 5\'4" tall',
    'one kilogram, one point two five kilograms, fifty by seventy centimeters, five dollars per month, five foot four tall',
  ],
  [
    'The 3rd of 5 stars, No.1, #1, 4.8/5, 1/2 price, -30%',
    'The third of five stars, number one, number one, four point eight out of five, half price, thirty percent off',
  ],
  [
    'A vs. B & C, e.g. @shop, shop.vn or me@shop.com.',
    'A versus B and C, for example at shop, shop dot V N or me at shop dot com.',
  ],
  [
    'Call (555) 123-4567 in 3-5 days',
    'Call five five five one two three four five six seven in three to five days',
  ],
])('reads in English: %s', (text, spoken) => {
  expect(spokenText(text, 'en')).toBe(spoken)
})

// These come close to a rule without meeting it. "Mark" and "may" begin like months but have no
// day beside them, and "constructor" or "__proto__" would find something in a plain object, which
// is why the words are looked up in a Map. The ellipsis and the curly apostrophe must survive as
// well, so normalizing with NFKC is limited to a few ranges of characters.
test.each([
  'Chị Hương ơi, váy đẹp lắm!\n\n  Nhắn shop nhé… (còn hàng) - "thật" đó; đúng không?',
  'Mark may perk up: constructor, toString, __proto__.\r\nWell-made, isn’t it?',
])('leaves words, lines and pauses alone: %j', (text) => {
  expect(spokenText(text, 'vi')).toBe(text)
  // Prose in one language goes through the rules of the other too, as a text may mix them.
  expect(spokenText(text, 'en')).toBe(text)
})

// Repeated parts make the patterns work hardest, since a match can begin almost anywhere and run
// on for thousands of characters. They imitate decimals, lists, ranges, prices and addresses.
test.each([
  '9',
  '0',
  '1.',
  '1,000',
  '1/',
  '1-',
  '$1',
  '1a',
  'a.',
  'a@',
  'www.',
  '//a',
  ' ',
  '1 - ',
])('reads a long script of %j', (part) => {
  // The count needn't be whole, as repeat cuts off the fraction: "//a" is repeated 3333 times.
  const text = part.repeat(10_000 / part.length)
  for (const language of ['vi', 'en'] as const) {
    // A digit left over was read by no rule, and "undefined" is what replace inserts when a
    // callback returns nothing.
    expect(spokenText(text, language)).not.toMatch(/\d|undefined/)
  }
})
