/*
 * Holds the workflow's own texts in two languages and hands them out through a hook. Texts that
 * depend on a number are functions, and those about unusable files are split by kind of media.
 */
import { useTexts } from '../../i18n/useTexts'

/**
 * Both languages need the same keys and shapes, since a caller reads `nothingUsable.audio` alike
 * in either.
 */
const TEXTS = {
  vi: {
    // Vietnamese nouns have no plural form, so one wording fits each number.
    enoughFor: (videos: number) => `Đủ clip cho ${videos.toLocaleString('vi')} video`,
    triesAgain: 'Bạn không cần làm gì: cứ nửa phút ứng dụng tự thử lại một lần.',
    seeResults: 'Đang tạo, xem ở mục Kết quả',
    tryAgain:
      'Hãy kiểm tra ổ đĩa của dự án còn chỗ trống và các clip vẫn ở chỗ cũ, rồi bấm tạo lại.',
    makeMore: 'Các video còn lại dùng được bình thường. Muốn đủ số, hãy tạo thêm.',
    nothingUsable: {
      video:
        'Không có video nào dùng được trong những gì bạn vừa thả. Phần này nhận file MP4, MOV, WebM, AVI và MKV.',
      audio:
        'Không có audio nào dùng được trong những gì bạn vừa thả. Phần này nhận file MP3, WAV, AAC, M4A, OGG và FLAC.',
    },
  },
  en: {
    // 1 gives "1 video" and 1200 gives "1,200 videos"; 0 takes the plural as well.
    enoughFor: (videos: number) =>
      `Enough clips for ${videos.toLocaleString('en')} video${videos === 1 ? '' : 's'}`,
    triesAgain: 'There is nothing you need to do: the check is repeated every half minute.',
    seeResults: 'In progress: see Results',
    tryAgain:
      "Check that the project's drive has free space and that your clips are still in their place, then generate again.",
    makeMore: 'The other videos are fine. To make up the number, generate some more.',
    nothingUsable: {
      video:
        'There is no usable video in what you dropped. This section takes MP4, MOV, WebM, AVI and MKV files.',
      audio:
        'There is no usable audio in what you dropped. This section takes MP3, WAV, AAC, M4A, OGG and FLAC files.',
    },
  },
}

export const useVideoWorkflowTexts = () => useTexts(TEXTS)
