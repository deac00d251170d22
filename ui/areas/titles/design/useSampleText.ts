import type { Language } from '../../../i18n/i18n'
import { useTexts } from '../../../i18n/useTexts'

/** Designs keep their samples, by which these are told from what the user has written. They are Vietnamese. */
const SAMPLES: Record<Language, Partial<Record<string, string>>> = {
  vi: {},
  en: {
    'Tiêu đề của bạn': 'Your title',
    'Dòng phụ ngắn gọn': 'A short second line',
    '3 mẹo phối đồ ai cũng mê': '3 outfit tricks everyone loves',
    'Chỉ cần những món có sẵn trong tủ': 'All you need is in your closet',
    'Lưu lại xem sau': 'Save this for later',
    'Theo dõi shop nhé': 'Follow our shop',
    'Mặc đẹp mỗi ngày chỉ với 3 món đồ': 'Look great every day with just 3 pieces',
    'Món số 2 nhà ai cũng có': 'You already have number 2 at home',
    'Bí mật\nđược bật mí': 'The secret\nis out',
    'Xem đến cuối đừng bỏ lỡ': 'Watch to the end',
    'Cả phố xếp hàng vì món mới này': 'Everyone is lining up for this',
    '@nguoixem': '@viewer',
    'Áo này còn size M không shop ơi? 😍': 'Do you still have this in size M? 😍',
    // Of the templates that place their texts themselves.
    'TIÊU ĐỀ MẪU': 'SAMPLE TITLE',
    'Nội dung mô tả - bạn có thể xuống dòng và thay bằng văn bản của riêng mình.':
      'Your description, on as many lines as you like.',
    'DÒNG BĂNG TRÊN': 'UPPER LINE',
    'DÒNG BĂNG DƯỚI': 'LOWER LINE',
    'TIÊU ĐỀ MẪU\nDÒNG MÔ TẢ\nNHẤN ĐỂ CHỈNH NỘI DUNG': 'SAMPLE TITLE\nDESCRIPTION',
    'BÍ MẬT\nĐƯỢC BẬT MÍ': 'THE SECRET\nIS OUT',
    'XEM ĐẾN CUỐI ĐỪNG BỎ LỠ': 'WATCH TO THE END',
    'TIÊU ĐỀ TIN TỨC GÂY SỐC\nCẬP NHẬT MỚI NHẤT': 'BREAKING HEADLINE\nTHE LATEST',
    'Khoan đã, cái này thật hay đùa vậy trời 😳': 'Wait, is this for real? 😳',
  },
}

/** Tells what a sample says in the language of the page. */
export function useSampleText() {
  const samples = useTexts(SAMPLES)
  return (text: string): string => samples[text] ?? text
}
