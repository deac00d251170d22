import { useTexts } from '../i18n/useTexts'

const TEXTS = {
  vi: {
    openTitle: 'Mở dự án khác?',
    open: 'Mở dự án',
    signOutTitle: 'Đăng xuất?',
    updateTitle: 'Cập nhật ngay?',
    update: 'Dừng và cập nhật',
  },
  en: {
    openTitle: 'Open another project?',
    open: 'Open project',
    signOutTitle: 'Log out?',
    updateTitle: 'Update now?',
    update: 'Stop and update',
  },
}

export const useLeaveGuardTexts = () => useTexts(TEXTS)
