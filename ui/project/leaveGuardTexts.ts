/*
 * Holds the Vietnamese and English wording of the questions put before open work is ended, and
 * picks the language through `useTexts`.
 */
import { useTexts } from '../i18n/useTexts'

/**
 * Each question has a title and a label for going ahead, except signing out, which has only its
 * title.
 */
const TEXTS = {
  vi: {
    openTitle: 'Mở dự án khác?',
    open: 'Mở dự án',
    openAgainTitle: 'Mở lại dự án này?',
    openAgain: 'Dừng và mở lại',
    signOutTitle: 'Đăng xuất?',
    sessionEndTitle: 'Bạn đã bị đăng xuất. Đăng nhập lại ngay?',
    signInAgain: 'Dừng và đăng nhập',
    updateTitle: 'Cập nhật ngay?',
    update: 'Dừng và cập nhật',
  },
  en: {
    openTitle: 'Open another project?',
    open: 'Open project',
    openAgainTitle: 'Open this project again?',
    openAgain: 'Stop and open again',
    signOutTitle: 'Sign out?',
    sessionEndTitle: 'You were signed out. Sign in again now?',
    signInAgain: 'Stop and sign in',
    updateTitle: 'Update now?',
    update: 'Stop and update',
  },
}

export const useLeaveGuardTexts = () => useTexts(TEXTS)
