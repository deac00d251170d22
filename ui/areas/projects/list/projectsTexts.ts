/*
 * Holds texts of the projects list in Vietnamese and English and turns a refusal by the host into
 * one sentence for the user. useProjectsTexts hands components the set to read from by key.
 * useRefusalText answers a function that takes the refusal and a fallback; it looks first for a
 * silent drive, then for a reason, and then for the text of that reason, either among the
 * translations for names or here.
 */
import { useTranslation } from 'react-i18next'
import { isFailure, type ProjectRefusal } from '../../../../common/errors'
import { useTexts } from '../../../i18n/useTexts'
import { NAME_PROBLEM_KEYS, type NameProblem } from './projectName'

/**
 * Reasons of a refusal serve as keys here, such as folderExists, so renaming such a key also means
 * renaming the reason. Both languages need the same keys, as callers read them without knowing
 * which set they have.
 */
const TEXTS = {
  vi: {
    sortBy: 'Sắp xếp theo',
    listUnread: 'Không đọc được danh sách dự án. Các dự án của bạn vẫn nằm trên máy.',
    readAgain: 'Đọc lại',
    nameTooLong: 'Tên quá dài. Hãy chọn tên ngắn hơn.',
    folderExists: 'Ở đây đã có một thư mục mang tên này. Hãy chọn tên khác.',
    folderMissing: 'Không tìm thấy thư mục này.',
    otherFolder: 'Thư mục này không còn dự án nào.',
    folderShared:
      'Trong thư mục này còn một dự án khác, nên không xoá được. Hãy chuyển dự án đó ra chỗ khác trước.',
    folderReplaced:
      'Ở chỗ của dự án này giờ là một thư mục khác, nên ứng dụng không xoá gì trong đó. Bạn vẫn có thể bỏ dự án khỏi danh sách mà không xoá file.',
    // A function, since the name stands in the middle of the sentence.
    found: (name: string) =>
      `Dự án "${name}" của bạn đang ở trong thư mục này, mọi file vẫn còn đủ.`,
    takeUp: 'Mở lại dự án',
    notTakenUp: 'Không mở lại được dự án này. Hãy thử lại.',
    folderTooDeep:
      'Thư mục này nằm quá sâu, nên các chương trình khác sẽ không mở được video trong đó. Hãy chọn thư mục khác hoặc tên ngắn hơn.',
    driveSilent: 'Ổ đĩa chứa thư mục này không phản hồi. Hãy kiểm tra kết nối của ổ rồi thử lại.',
    notCreated:
      'Không tạo được dự án trong thư mục này: có thể ổ đĩa đã đầy hoặc không cho ghi. Hãy chọn thư mục khác.',
    notRenamed: 'Không đổi được tên dự án. Hãy thử lại.',
    folderStays:
      'Thư mục và mọi file của dự án vẫn nằm trên máy. Muốn lấy lại, bạn bấm "Tạo dự án mới" rồi chọn thư mục đó.',
    notRemoved: 'Không bỏ được dự án khỏi danh sách. Hãy thử lại.',
    notFound: 'Không thấy thư mục',
    openVideos: 'Mở thư mục video',
    openVoices: 'Mở thư mục giọng đọc',
    notOpened: (name: string) =>
      `Không mở được thư mục của dự án "${name}". Hãy kiểm tra ổ đĩa chứa thư mục rồi thử lại.`,
  },
  en: {
    sortBy: 'Sort by',
    listUnread: 'The list of projects could not be read. Your projects are still on this computer.',
    readAgain: 'Read again',
    nameTooLong: 'The name is too long. Choose a shorter one.',
    folderExists: 'There is a folder with this name here already. Choose another name.',
    folderMissing: 'This folder was not found.',
    otherFolder: 'There is no project in this folder any more.',
    folderShared:
      'There is another project in this folder, so it can not be deleted. Move that project elsewhere first.',
    folderReplaced:
      'There is another folder now where this project was, so nothing in it was deleted. You can still remove the project from the list without its files.',
    found: (name: string) => `Your project "${name}" is in this folder, with all its files.`,
    takeUp: 'Open it again',
    notTakenUp: 'This project could not be opened again. Try once more.',
    folderTooDeep:
      'This folder is so deep that other programs could not open the videos in it. Choose another folder or a shorter name.',
    driveSilent:
      'The drive with this folder does not answer. Check that it is connected, then try again.',
    notCreated:
      'The project could not be created in this folder: the disk may be full or write-protected. Choose another folder.',
    notRenamed: 'The project could not be renamed. Try again.',
    folderStays:
      'Its folder and all its files stay on this computer. To have it back, choose that folder under "Create New Project".',
    notRemoved: 'The project could not be removed from the list. Try again.',
    notFound: 'Folder not found',
    openVideos: 'Open the folder with the videos',
    openVoices: 'Open the folder with the voiceovers',
    notOpened: (name: string) =>
      `The folder of "${name}" could not be opened. Check the drive that it is on, then try again.`,
  },
}

export const useProjectsTexts = () => useTexts(TEXTS)

/** Says why the host refused to change a project, and what to do. */
export function useRefusalText() {
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  // The caller gives the fallback, since it knows what was attempted: renaming passes notRenamed,
  // removing passes notRemoved.
  return (refusal: unknown, otherwise: string): string => {
    if (isFailure(refusal, 'SilentFolderError')) return texts.driveSilent
    // A reason is looked for only on an InvalidInputError; another failure, such as an IoError,
    // ends in the fallback.
    const reason = isFailure(refusal, 'InvalidInputError') ? refusal.reason : undefined
    if (!reason) return otherwise
    // Has to come before the next line: tooLong is also a key of NAME_PROBLEM_KEYS and would get
    // the general text there.
    if (reason === 'tooLong') return texts.nameTooLong // the disk counts bytes, not letters
    // "duplicate" becomes the translation of projects.duplicateName, while "folderExists" is not
    // among the problems of a name and is read from texts.
    return isNameProblem(reason) ? t(NAME_PROBLEM_KEYS[reason]) : texts[reason]
  }
}

/**
 * Looks the reason up in the table itself, so a new entry there is recognised without a change
 * here. A reason that it turns away must have a text in both sets above.
 */
const isNameProblem = (reason: ProjectRefusal): reason is NameProblem => reason in NAME_PROBLEM_KEYS
