/*
 * Holds the page's own messages in Vietnamese and English, and hands out the set for the current
 * language. Both sets have the same keys, so a component can read a text without knowing which
 * language is on.
 */
import { useTranslation } from 'react-i18next'

/** What only this page says, until the tools are there. */
const TEXTS = {
  vi: {
    toolsMissing:
      'Các công cụ làm video, giọng đọc, tiêu đề… chưa có trong phiên bản này. Hiện bạn có thể tạo và quản lý dự án.',
    hostSilent: 'Ứng dụng không trả lời. Hãy đóng cửa sổ này rồi mở lại ứng dụng.',
    nameTooLong: 'Tên quá dài. Hãy chọn tên ngắn hơn.',
    folderExists: 'Ở đây đã có một thư mục mang tên này. Hãy chọn tên khác.',
    notCreated: 'Không tạo được dự án trong thư mục này. Hãy chọn thư mục khác.',
    notOpened: 'Không mở được thư mục của dự án.',
    notRemoved: 'Không xoá được dự án. Hãy thử lại.',
    driveSilent: 'Ổ đĩa chứa thư mục này không phản hồi. Hãy kiểm tra kết nối của ổ rồi thử lại.',
  },
  en: {
    toolsMissing:
      'The tools for videos, voices, titles… are not in this version yet. For now you can create and manage projects.',
    hostSilent: 'The application does not answer. Close this window and start it again.',
    nameTooLong: 'The name is too long. Choose a shorter one.',
    folderExists: 'There is a folder with this name here already. Choose another name.',
    notCreated: 'The project could not be created in this folder. Choose another one.',
    notOpened: "The project's folder could not be opened.",
    notRemoved: 'The project could not be removed. Try again.',
    driveSilent:
      'The drive with this folder does not answer. Check that it is connected, then try again.',
  },
}

/**
 * English needs the exact code 'en'; other values, 'en-US' among them, give Vietnamese. The
 * language is read through a hook, so this must be called while a component renders, and the texts
 * change along with the language.
 */
export const useHomeTexts = () => TEXTS[useTranslation().i18n.language === 'en' ? 'en' : 'vi']
