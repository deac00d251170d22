import { useTranslation } from 'react-i18next'
import { isFailure } from '../../../../common/errors'
import { useTexts } from '../../../i18n/useTexts'
import { NAME_PROBLEM_KEYS } from './projectName'

const TEXTS = {
  vi: {
    sortBy: 'Sắp xếp theo',
    listUnread: 'Không đọc được danh sách dự án. Các dự án của bạn vẫn nằm trên máy.',
    readAgain: 'Đọc lại',
    nameTooLong: 'Tên quá dài. Hãy chọn tên ngắn hơn.',
    folderExists: 'Ở đây đã có một thư mục mang tên này. Hãy chọn tên khác.',
    folderTooDeep:
      'Thư mục này nằm quá sâu, nên các chương trình khác sẽ không mở được video trong đó. Hãy chọn thư mục khác hoặc tên ngắn hơn.',
    driveSilent: 'Ổ đĩa chứa thư mục này không phản hồi. Hãy kiểm tra kết nối của ổ rồi thử lại.',
    notCreated:
      'Không tạo được dự án trong thư mục này: có thể ổ đĩa đã đầy hoặc không cho ghi. Hãy chọn thư mục khác.',
    notRenamed: 'Không đổi được tên dự án. Hãy thử lại.',
    folderStays: 'Thư mục và mọi file của dự án vẫn nằm trên máy.',
    notRemoved: 'Không xoá được dự án khỏi danh sách. Hãy thử lại.',
    notOpened: (name: string) =>
      `Không mở được thư mục của dự án "${name}". Hãy kiểm tra ổ đĩa chứa thư mục rồi thử lại.`,
  },
  en: {
    sortBy: 'Sort by',
    listUnread: 'The list of projects could not be read. Your projects are still on this computer.',
    readAgain: 'Read again',
    nameTooLong: 'The name is too long. Choose a shorter one.',
    folderExists: 'There is a folder with this name here already. Choose another name.',
    folderTooDeep:
      'This folder is so deep that other programs could not open the videos in it. Choose another folder or a shorter name.',
    driveSilent:
      'The drive with this folder does not answer. Check that it is connected, then try again.',
    notCreated:
      'The project could not be created in this folder: the disk may be full or write-protected. Choose another folder.',
    notRenamed: 'The project could not be renamed. Try again.',
    folderStays: "The project's folder and all its files stay on this computer.",
    notRemoved: 'The project could not be removed from the list. Try again.',
    notOpened: (name: string) =>
      `The folder of "${name}" could not be opened. Check the drive that it is on, then try again.`,
  },
}

export const useProjectsTexts = () => useTexts(TEXTS)

/** Says why the host refused to change a project, and what to do. */
export function useRefusalText() {
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  return (refusal: unknown, otherwise: string): string => {
    if (isFailure(refusal, 'SilentFolderError')) return texts.driveSilent
    const reason = isFailure(refusal, 'InvalidInputError') ? refusal.reason : undefined
    if (reason === 'folderExists' || reason === 'folderTooDeep') return texts[reason]
    if (reason === 'tooLong') return texts.nameTooLong // the disk counts bytes, not letters
    return reason ? t(NAME_PROBLEM_KEYS[reason]) : otherwise
  }
}
