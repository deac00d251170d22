/*
 * Translates the codes for problems with files and disks into sentences that also tell the user
 * what to do. Both ways in share one table and answer null when there is nothing to say. The plain
 * function reads i18n.language at the moment of the call, so a text it has returned stays in that
 * language after a switch; the hook gets its set of texts from useTexts. The plain function
 * expects that language to be exactly one of the table's keys.
 */
import type { FileProblem } from '../../common/media'
import { i18n, type Language } from '../i18n/i18n'
import { useTexts } from '../i18n/useTexts'

/**
 * The nested Record makes the compiler demand a text for each FileProblem in each language, so a
 * new code doesn't type-check until both sentences are written. The codes are the lookup keys and
 * have to stay as they are in common/media; just the sentences are free to change.
 */
const TEXTS: Record<Language, Record<FileProblem, string>> = {
  vi: {
    DISK_FULL: 'Ổ đĩa đã đầy. Hãy xoá bớt file để có thêm chỗ trống.',
    FILE_GONE: 'File này không còn ở chỗ cũ. Có thể nó đã bị chuyển đi, đổi tên hoặc xoá.',
    PROJECT_GONE:
      'Thư mục của dự án không còn ở chỗ cũ. Hãy kiểm tra ổ đĩa, hoặc vào danh sách dự án, mở lại dự án này và chọn lại thư mục.',
    FILE_IN_USE: 'Một chương trình khác đang mở file này. Hãy đóng file ở đó rồi thử lại.',
    NOT_READABLE:
      'Không mở được file này. Hãy đóng file ở các chương trình khác và kiểm tra quyền của file.',
    NOT_WRITABLE:
      'Không ghi được vào thư mục lưu file. Hãy kiểm tra quyền của thư mục và xem ổ đĩa có bị khoá ghi không.',
    NO_ANSWER: 'Ổ đĩa không phản hồi. Hãy kiểm tra xem ổ đã được kết nối chưa.',
    DAMAGED: 'File này bị hỏng hoặc chưa đầy đủ. Hãy chép hoặc tải lại, hoặc thay bằng file khác.',
    NO_PICTURE: 'File này không phải là video. Hãy thay bằng một video.',
    NO_SOUND: 'File này không có tiếng. Hãy thay bằng file khác.',
    REPLACES_SOURCE: 'File này đang được dùng để tạo ra file mới. Hãy lưu file mới với tên khác.',
    FFMPEG_ENDED:
      'Việc xử lý bị dừng giữa chừng, có thể vì máy hết bộ nhớ. Hãy đóng bớt chương trình khác rồi thử lại; nếu vẫn không được, hãy mở lại dự án.',
    NO_BROWSER:
      'Chưa có trình duyệt để vẽ tiêu đề. Hãy cài Chrome, Edge, Brave hoặc Chromium rồi thử lại.',
  },
  en: {
    DISK_FULL: 'The drive is full. Delete some files to make room.',
    FILE_GONE: 'This file is no longer where it was. It may have been moved, renamed or deleted.',
    PROJECT_GONE:
      "The project's folder is no longer where it was. Check its drive, or open the project again from the list and find the folder.",
    FILE_IN_USE: 'Another program has this file open. Close it there, then try again.',
    NOT_READABLE:
      'This file can not be opened. Close it in other programs, and check its permissions.',
    NOT_WRITABLE:
      'Nothing can be written to the folder where this is saved. Check its permissions, and whether the drive is write-protected.',
    NO_ANSWER: 'The drive does not answer. Check that it is connected.',
    DAMAGED: 'This file is damaged or incomplete. Copy or download it again, or use another one.',
    NO_PICTURE: 'This file is not a video. Use a video in its place.',
    NO_SOUND: 'This file has no sound. Use another one in its place.',
    REPLACES_SOURCE: 'The new file is made from this one. Save it under another name.',
    FFMPEG_ENDED:
      'Processing stopped halfway, perhaps because the computer ran out of memory. Close other programs and try again; if that does not help, open the project again.',
    NO_BROWSER:
      'There is no browser to draw titles with. Install Chrome, Edge, Brave or Chromium, then try again.',
  },
}

/** The same for what is no part of a screen. */
export const fileProblemText = (problem: FileProblem | undefined): string | null =>
  problem ? TEXTS[i18n.language as Language][problem] : null

/** Says in the user's words what is wrong with a file or a disk; null for anything else. */
export function useFileProblemText() {
  // Widened to string keys because callers pass codes that may not be a FileProblem. 'DISK_FULL'
  // finds its sentence, while a code that isn't in the table finds undefined, which the next line
  // turns into null. A caller can therefore test for null and show a message of its own.
  const texts: Record<string, string | undefined> = useTexts(TEXTS)
  return (problem: string | undefined): string | null => texts[problem ?? ''] ?? null
}
