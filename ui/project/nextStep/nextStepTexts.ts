/*
 * Holds the sentences that say where finished videos are, in Vietnamese and English, and hands
 * them to components through `useTexts`.
 */
import { useTexts } from '../../i18n/useTexts'

const TEXTS = {
  vi: {
    readyLater: 'Video tạo xong sẽ nằm trong thư mục của dự án, và bạn đăng được ngay.',
    ready: (count: number) =>
      `${count} video vừa tạo đã sẵn sàng để đăng và nằm trong thư mục của dự án.`,
  },
  en: {
    readyLater: "Finished videos are ready to post. You will find them in the project's folder.",
    // English has a sentence for exactly one video; 0 takes the plural like 2.
    ready: (count: number) =>
      count === 1
        ? "Your new video is ready to post. You will find it in the project's folder."
        : `Your ${count} new videos are ready to post. You will find them in the project's folder.`,
  },
}

export const useNextStepTexts = () => useTexts(TEXTS)
