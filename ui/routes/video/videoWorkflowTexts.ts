import { useTranslation } from 'react-i18next'

const TEXTS = {
  vi: {
    nothingUsable: {
      video:
        'Không có video nào dùng được trong những gì bạn vừa thả. Phần này nhận file MP4, MOV, WebM, AVI và MKV.',
      audio:
        'Không có audio nào dùng được trong những gì bạn vừa thả. Phần này nhận file MP3, WAV, AAC, M4A, OGG và FLAC.',
    },
  },
  en: {
    nothingUsable: {
      video:
        'There is no usable video in what you dropped. This section takes MP4, MOV, WebM, AVI and MKV files.',
      audio:
        'There is no usable audio in what you dropped. This section takes MP3, WAV, AAC, M4A, OGG and FLAC files.',
    },
  },
}

export const useVideoWorkflowTexts = () =>
  TEXTS[useTranslation().i18n.language === 'en' ? 'en' : 'vi']
