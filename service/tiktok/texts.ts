/** What people read who sign in here; the studio's own pages are in English only. */
export const texts = {
  en: {
    notice:
      'This page on your computer stands in for TikTok. Nothing that is posted here reaches TikTok.',
    signIn: 'Log in',
    signInHint: 'Enter the name of an account. No password is needed, so don’t enter one.',
    username: 'Username',
    invalidName: 'A name has 2 to 24 letters, digits, dots or underscores.',
  },
  vi: {
    notice:
      'Trang này nằm trên máy tính của bạn và đóng vai TikTok. Không có gì đăng ở đây lên TikTok thật.',
    signIn: 'Đăng nhập',
    signInHint: 'Nhập tên một tài khoản. Không cần mật khẩu, nên đừng nhập mật khẩu.',
    username: 'Tên người dùng',
    invalidName: 'Tên gồm 2 đến 24 chữ cái không dấu, chữ số, dấu chấm hoặc gạch dưới.',
  },
}
