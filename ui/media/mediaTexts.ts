/*
 * Holds the sentences about previews and project files in two languages, and hands components the
 * set that useTexts picks. Callers get the whole object and read a sentence by its property, as
 * OpenFolderButton does with folderNotOpened for its toast, so a misspelt name is a type error.
 */
import { useTexts } from '../i18n/useTexts'

/**
 * Both languages need the same keys, since a component reads the same property whichever is in
 * use. The copying texts are for a wait that ends in a preview; the unplayable ones say there is
 * none, yet that the file may still work for making videos.
 */
const TEXTS = {
  vi: {
    unplayable:
      'Máy này không phát được định dạng của video này, nên không xem trước được. Bạn vẫn có thể thử dùng nó để tạo video.',
    copying: 'Đang chuẩn bị bản xem trước, vì máy này không phát được định dạng của video này.',
    copyingPhoto: 'Đang chuẩn bị ảnh này để xem trước.',

    unplayableSound:
      'Máy này không phát được định dạng của âm thanh này, nên không nghe thử được. Bạn vẫn có thể thử dùng nó để tạo video.',
    copyingSound:
      'Đang chuẩn bị bản nghe thử, vì máy này không phát được định dạng của âm thanh này.',
    folderNotOpened: 'Không mở được thư mục của dự án.',
    notPrepared: 'Không chuẩn bị được file này. Thử lại hoặc chọn file khác.',
    notListed: 'Không đọc được các video của dự án. Hãy kiểm tra ổ đĩa chứa dự án rồi thử lại.',
  },
  en: {
    unplayable:
      "This computer can't play the format of this video, so there is no preview. You can still try to make videos with it.",
    copying:
      "Preparing a copy to watch, because this computer can't play the format of this video.",
    copyingPhoto: 'Preparing this photo for the preview.',

    unplayableSound:
      "This computer can't play the format of this sound, so it isn't heard here. You can still try to make videos with it.",
    copyingSound:
      "Preparing a copy to hear, because this computer can't play the format of this sound.",
    folderNotOpened: "The project's folder could not be opened.",
    notPrepared: 'Could not prepare this file. Try again or pick another one.',
    notListed:
      "The project's videos could not be read. Check the drive that the project is on, then try again.",
  },
}

export const useMediaTexts = () => useTexts(TEXTS)
