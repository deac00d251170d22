/**
 * Holds a set of interface texts in Vietnamese and English as plain data, with no hook or
 * translation library. The Vietnamese object is the model: its type becomes `Texts`, which the
 * English one has to satisfy. Whoever uses them picks the language.
 */
const vi = {
  running: 'Ứng dụng đang chạy',
  toolsMissing:
    'Các công cụ làm video, giọng đọc, tiêu đề… chưa có trong phiên bản này. Hiện bạn có thể tạo và quản lý dự án.',
  projects: 'Dự án của bạn',
  noProjects: 'Chưa có dự án nào. Hãy tạo dự án đầu tiên!',
  // The nouns stay the same for one or many, so the numbers are simply put in front.
  counts: (videos: number, voices: number) => `${videos} video · ${voices} giọng nói`,
  openFolder: 'Mở thư mục',
  remove: 'Xoá khỏi danh sách',
  filesStay: 'Các tệp vẫn nằm trên máy của bạn.',
  cancel: 'Huỷ',
  newProject: 'Tạo dự án mới',
  projectName: 'Tên dự án',
  changeFolder: 'Đổi thư mục',
  create: 'Tạo',
  dataFolder: 'Dữ liệu của ứng dụng',
  quit: 'Thoát',
  hostSilent: 'Ứng dụng không trả lời. Hãy đóng cửa sổ này rồi mở lại ứng dụng.',
  nameRefused:
    'Không dùng được tên này. Có thể tên đã có rồi, hoặc có ký tự không được phép như / : ? *. Hãy thử tên khác.',
  notCreated: 'Không tạo được dự án trong thư mục này. Hãy chọn thư mục khác.',
  notOpened: 'Không mở được thư mục của dự án.',
  notRemoved: 'Không xoá được dự án khỏi danh sách. Hãy thử lại.',
}

/**
 * Taken from the object, so a text added there becomes required in English too. The values are
 * typed as plain strings, which leaves the wording free.
 */
export type Texts = typeof vi

/**
 * The annotation turns a missing or misspelled key into a type error, and gives `counts` its
 * parameter types.
 */
const en: Texts = {
  running: 'The application is running',
  toolsMissing:
    'The tools for videos, voices, titles… are not in this version yet. For now you can create and manage projects.',
  projects: 'Your projects',
  noProjects: 'No projects yet. Create your first one!',
  // Putting the number after the noun avoids a singular form: `counts(1, 2)` gives "Videos: 1 ·
  // Voices: 2".
  counts: (videos, voices) => `Videos: ${videos} · Voices: ${voices}`,
  openFolder: 'Open folder',
  remove: 'Remove from list',
  filesStay: 'The files stay on your computer.',
  cancel: 'Cancel',
  newProject: 'Create a new project',
  projectName: 'Project name',
  changeFolder: 'Change folder',
  create: 'Create',
  dataFolder: 'Application data',
  quit: 'Quit',
  hostSilent: 'The application does not answer. Close this window and start it again.',
  nameRefused:
    'This name cannot be used. It may be taken, or hold a character such as / : ? *. Try another one.',
  notCreated: 'The project could not be created in this folder. Choose another one.',
  notOpened: "The project's folder could not be opened.",
  notRemoved: 'The project could not be removed from the list. Try again.',
}

/**
 * Keyed by language code; there is no fallback here for other codes.
 */
export const texts = { vi, en }
