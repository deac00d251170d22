/*
 * Holds the texts of the project's status screens in Vietnamese and English, and gives components
 * the set that useTexts picks. Plain strings are used as they are; texts that name a project, a
 * tool or a folder are functions, so each language can place the name where its grammar wants it.
 */
import { useTexts } from '../../i18n/useTexts'

/**
 * Both languages need the same keys with the same parameters, because components use an entry
 * without knowing which language they got. Add, rename or remove an entry in both.
 */
const TEXTS = {
  vi: {
    folderOutOfReach:
      'Không truy cập được thư mục của dự án. Hãy kiểm tra xem ổ đĩa chứa thư mục đã được kết nối chưa.',
    // Takes the name of the project; the quotes are part of the text, so callers pass the bare
    // name.
    folderMissing: (name: string) => `Không tìm thấy thư mục của dự án "${name}"`,
    folderMissingWhy:
      'Có thể thư mục đã được đổi tên hay chuyển sang chỗ khác, hoặc ổ đĩa chứa nó chưa được cắm vào.',
    changesKept: 'Những gì bạn vừa làm vẫn còn, và sẽ được lưu ngay khi tìm thấy thư mục.',
    // Takes a whole path, which can be long; the card lets it wrap anywhere.
    lastPlace: (dir: string) => `Trước đây thư mục nằm ở: ${dir}`,
    showFolder: 'Chọn lại thư mục',
    // Becomes the title of the folder dialog, not a text on the card.
    whereIsIt: (name: string) => `Thư mục của dự án "${name}" giờ nằm ở đâu?`,
    // Only for a folder that belongs elsewhere; one that fails for another reason gets
    // folderNotUsable.
    otherFolder: (name: string) =>
      `Thư mục vừa chọn không phải của dự án "${name}". Hãy chọn đúng thư mục chứa các file của dự án.`,
    // Here the parameter is the translated name of a tool, not that of the project.
    unreadable: (tool: string) => `Không đọc được phần đã lưu của "${tool}"`,
    damaged:
      'File lưu bị hỏng, chưa chép xong, hoặc đang được một chương trình khác dùng. Ứng dụng không thay đổi gì trong file này.',
    // Takes the place of the unreadable title when the draft comes from a newer version, together
    // with savedByNewer in place of the damaged text.
    needsUpdate: (tool: string) => `Hãy cập nhật ứng dụng để làm tiếp với "${tool}"`,
    savedByNewer:
      'Phần này của dự án đã được lưu bằng phiên bản mới hơn phiên bản trên máy này. Khi cập nhật xong, mọi thứ vẫn còn nguyên.',
    keptBeside: 'Nếu bạn làm lại từ đầu, file cũ vẫn được giữ bên cạnh file mới.',
    beginAnew: 'Làm lại từ đầu',
    // Names the project again, since the choice concerns all of it and not one tool.
    contested: (name: string) => `Một máy tính khác cũng đã thay đổi dự án "${name}"`,
    contestedWhy:
      'Thay đổi mới nhất của bạn ở đây chưa được lưu, vì sẽ ghi đè lên phần việc làm ở máy kia. Bạn muốn làm tiếp với bản nào?',
    theirsKeptBeside: 'Nếu bạn giữ bản ở đây, bản của máy kia vẫn còn trong thư mục dự án.',
    keepOurs: 'Giữ bản ở đây',
    openTheirs: 'Mở bản của máy kia',
    folderNotUsable:
      'Không dùng được thư mục vừa chọn: có thể ổ đĩa đã đầy hoặc không cho ghi. Hãy kiểm tra rồi thử lại.',
  },
  en: {
    folderOutOfReach:
      "The project's folder can't be reached. Check that the drive that it is on is connected.",
    // "Shop p1" gives: The folder of "Shop p1" was not found.
    folderMissing: (name: string) => `The folder of "${name}" was not found`,
    folderMissingWhy:
      'It may have been renamed or moved, or the drive that it is on is not connected.',
    changesKept: 'What you did last is kept, and will be saved as soon as the folder is found.',
    lastPlace: (dir: string) => `It was here: ${dir}`,
    showFolder: 'Find the folder',
    whereIsIt: (name: string) => `Where is the folder of "${name}" now?`,
    otherFolder: (name: string) =>
      `The folder you chose doesn't belong to "${name}". Choose the one that has the project's files in it.`,
    unreadable: (tool: string) => `What was saved in "${tool}" can't be read`,
    damaged:
      'Its file is damaged, not completely copied yet, or in use by another program. Nothing in it was changed.',
    needsUpdate: (tool: string) => `Update the app to continue with "${tool}"`,
    savedByNewer:
      'This part of the project was saved by a newer version than the one on this computer. After the update, all of it is there.',
    keptBeside: 'If you start over, the old file is kept beside the new one.',
    beginAnew: 'Start over',
    // The page tests look for this sentence, for the labels "Keep mine", "Open the other one" and
    // "Start over", and for "newer version", so new wording has to be changed there too.
    contested: (name: string) => `Another computer has changed "${name}" too`,
    contestedWhy:
      'Your latest change here is not saved, because it would overwrite what was done there. Which version do you want to keep working on?',
    theirsKeptBeside: 'If you keep yours, the other one stays in the folder of the project.',
    keepOurs: 'Keep mine',
    openTheirs: 'Open the other one',
    folderNotUsable:
      'The folder that you chose could not be used: its disk may be full or write-protected. Check it, then try again.',
  },
}

export const useProjectTexts = () => useTexts(TEXTS)
