/*
 * Holds the wording of the video workflow in Vietnamese and English and gives it out through a
 * hook. Both languages have the same keys, so a component can use an entry without asking which
 * language is on. Entries that depend on a number or on section names are functions, which build
 * the sentence when they are called. Numbers are grouped in the manner of the language, so 1234
 * reads 1.234 in Vietnamese and 1,234 in English.
 */
import { useTexts } from '../../../i18n/useTexts'

/**
 * A key added to one language belongs in the other too, as a text in both or as a function in both
 * that can be called with the same arguments.
 */
const TEXTS = {
  vi: {
    enoughFor: (videos: number) => `Đủ clip cho ${videos.toLocaleString('vi')} video`,
    triesAgain: 'Bạn không cần làm gì: cứ nửa phút ứng dụng tự thử lại một lần.',
    repeats: (videos: number) =>
      `${videos.toLocaleString('vi')} video trong số này sẽ giống video đã tạo trước đây, vì các clip này không còn cho ra video mới. Hãy thêm clip để có video mới.`,
    invite: {
      vOpen: 'Thả clip mở đầu vào đây',
      vBody: 'Thả clip nội dung vào đây',
      vEnd: 'Thả clip kết thúc vào đây',
      aOpen: 'Giọng đọc mở đầu',
      aBody: 'Giọng đọc nội dung',
      aEnd: 'Giọng đọc kết thúc',
    },
    clips: 'Các clip',
    alsoIn: (sections: string) => `Đã có ở phần: ${sections}`,
    arrived: (files: number, sections: string) =>
      `Đã thêm ${files.toLocaleString('vi')} file vào phần: ${sections}`,
    silent: 'Video sẽ không có tiếng.',
    // Takes no total, since the Vietnamese noun is the same for one and for many; the English
    // entry needs it.
    videosDone: () => 'video đã xong',
    earlierVideos: (videos: number) => `${videos.toLocaleString('vi')} video của lượt trước`,
    earlierBatches: (videos: number) => `Các lượt trước (${videos.toLocaleString('vi')})`,
    seeResults: 'Đang tạo, xem ở mục Kết quả',
    tryAgain:
      'Hãy kiểm tra ổ đĩa của dự án còn chỗ trống và các clip vẫn ở chỗ cũ, rồi bấm tạo lại.',
    replaceFaulty: (files: number) =>
      `Có ${files.toLocaleString('vi')} file bị lỗi. Hãy xem lý do ở chữ “lỗi” bên cạnh file, rồi thay file đó.`,
    makeMore: 'Các video còn lại dùng được bình thường. Muốn đủ số, hãy tạo thêm.',
  },
  en: {
    enoughFor: (videos: number) =>
      `Enough clips for ${videos.toLocaleString('en')} video${videos === 1 ? '' : 's'}`,
    triesAgain: 'There is nothing you need to do: the check is repeated every half minute.',
    // The whole start of the sentence depends on the number: 1 gives "1 video will repeat one you
    // made before", 3 gives "3 of these will repeat videos you made before".
    repeats: (videos: number) =>
      `${videos === 1 ? '1 video will repeat one' : `${videos.toLocaleString('en')} of these will repeat videos`} you made before: these clips give no more new ones. Add clips to get more.`,
    invite: {
      vOpen: 'Drop your opening clips here',
      vBody: 'Drop your main clips here',
      vEnd: 'Drop your ending clips here',
      aOpen: 'Voiceover for the opening',
      aBody: 'Voiceover for the main part',
      aEnd: 'Voiceover for the ending',
    },
    clips: 'Clips',
    alsoIn: (sections: string) => `Already in: ${sections}`,
    arrived: (files: number, sections: string) =>
      `${files.toLocaleString('en')} ${files === 1 ? 'file was' : 'files were'} added to: ${sections}`,
    silent: 'The videos will have no sound.',
    // The noun without its number: a total of 1 gives "video done", 4 gives "videos done".
    videosDone: (total: number) => `video${total === 1 ? '' : 's'} done`,
    earlierVideos: (videos: number) =>
      `${videos.toLocaleString('en')} ${videos === 1 ? 'video' : 'videos'} from before`,
    earlierBatches: (videos: number) => `Earlier batches (${videos.toLocaleString('en')})`,
    seeResults: 'In progress: see Results',
    tryAgain:
      "Check that the project's drive has free space and that your clips are still in their place, then generate again.",
    // One file is called "A file" without a numeral; 2 gives "2 files have".
    replaceFaulty: (files: number) =>
      `${files === 1 ? 'A file has' : `${files.toLocaleString('en')} files have`} an error. Point at “error” beside a file to see why, then replace it.`,
    makeMore: 'The other videos are fine. To get as many as you wanted, make a few more.',
  },
}

export const useVideoWorkflowTexts = () => useTexts(TEXTS)
