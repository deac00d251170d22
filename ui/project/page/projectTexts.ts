import { useTexts } from '../../i18n/useTexts'

const TEXTS = {
  vi: {
    toolToCome: 'Công cụ này chưa có trong phiên bản này',
    projectReady: 'Dự án của bạn đã sẵn sàng. Mọi file của dự án nằm trong thư mục:',
    folderOutOfReach:
      'Không truy cập được thư mục của dự án. Hãy kiểm tra xem ổ đĩa chứa thư mục đã được kết nối chưa.',
  },
  en: {
    toolToCome: 'This tool is not in this version yet',
    projectReady: 'Your project is ready. All its files are in this folder:',
    folderOutOfReach:
      "The project's folder can't be reached. Check that the drive that it is on is connected.",
  },
}

export const useProjectTexts = () => useTexts(TEXTS)
