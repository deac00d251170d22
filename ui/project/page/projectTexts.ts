import { useTexts } from '../../i18n/useTexts'

const TEXTS = {
  vi: {
    toolToCome: 'Công cụ này chưa có trong phiên bản này',
    projectReady: 'Dự án của bạn đã sẵn sàng. Mọi file của dự án nằm trong thư mục:',
    folderOutOfReach:
      'Không truy cập được thư mục của dự án. Hãy kiểm tra xem ổ đĩa chứa thư mục đã được kết nối chưa.',
    folderMissing: (name: string) => `Không tìm thấy thư mục của dự án "${name}"`,
    folderMissingWhy:
      'Có thể thư mục đã được đổi tên hay chuyển sang chỗ khác, hoặc ổ đĩa chứa nó chưa được cắm vào.',
    changesKept: 'Những gì bạn vừa làm vẫn còn, và sẽ được lưu ngay khi tìm thấy thư mục.',
    lastPlace: (dir: string) => `Trước đây thư mục nằm ở: ${dir}`,
    showFolder: 'Chọn lại thư mục',
    whereIsIt: (name: string) => `Thư mục của dự án "${name}" giờ nằm ở đâu?`,
    otherFolder: (name: string) =>
      `Thư mục vừa chọn không phải của dự án "${name}". Hãy chọn đúng thư mục chứa các file của dự án.`,
    folderNotUsable:
      'Không dùng được thư mục vừa chọn: có thể ổ đĩa đã đầy hoặc không cho ghi. Hãy kiểm tra rồi thử lại.',
  },
  en: {
    toolToCome: 'This tool is not in this version yet',
    projectReady: 'Your project is ready. All its files are in this folder:',
    folderOutOfReach:
      "The project's folder can't be reached. Check that the drive that it is on is connected.",
    folderMissing: (name: string) => `The folder of "${name}" was not found`,
    folderMissingWhy:
      'It may have been renamed or moved, or the drive that it is on is not connected.',
    changesKept: 'What you did last is kept, and will be saved as soon as the folder is found.',
    lastPlace: (dir: string) => `It was here: ${dir}`,
    showFolder: 'Show where it is',
    whereIsIt: (name: string) => `Where is the folder of "${name}" now?`,
    otherFolder: (name: string) =>
      `The folder that you chose is not that of "${name}". Choose the one that has the files of the project in it.`,
    folderNotUsable:
      'The folder that you chose could not be used: its disk may be full or write-protected. Check it, then try again.',
  },
}

export const useProjectTexts = () => useTexts(TEXTS)
