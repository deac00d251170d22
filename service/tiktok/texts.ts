/** What people read who sign in here or open a post; the studio's own pages are in English only. */
export const texts = {
  vi: {
    standIn:
      'Trang này nằm trên máy tính của bạn và thay cho TikTok. Những gì đăng ở đây không lên TikTok.',
    signInTitle: 'Thử với một tài khoản TikTok',
    signInHint:
      'Trang này nằm trên máy tính của bạn và thay cho TikTok. Hãy nhập tên một tài khoản, không cần mật khẩu.',
    username: 'Tên tài khoản',
    signIn: 'Đăng nhập',
    wrongName: 'Tên gồm 2 đến 24 chữ cái không dấu, chữ số, dấu chấm hoặc gạch dưới.',
    postTitle: 'Video này không có trên TikTok',
    post: 'Đây chỉ là đăng thử: không ai xem được video, và shop của bạn không có video này.',
    scheduledFor: 'Hẹn giờ:',
  },
  en: {
    standIn:
      'This page is on your computer and stands in for TikTok. What is posted here never gets there.',
    signInTitle: 'Try a TikTok account',
    signInHint:
      'This page is on your computer and stands in for TikTok. Enter the name of an account; no password is needed.',
    username: 'Name of the account',
    signIn: 'Log in',
    wrongName: 'A name has 2 to 24 letters, digits, dots or underscores.',
    postTitle: 'This video is not on TikTok',
    post: 'It was posted to try things out: nobody can watch it, and your shop doesn’t have it.',
    scheduledFor: 'Scheduled for',
  },
}
