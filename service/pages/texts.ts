/**
 * Holds the wording of the browser pages twice, in Vietnamese and in English, under the same keys.
 * The Vietnamese object comes first because its inferred type is the pattern that the English one
 * is checked against, and both leave the module together in one object. An entry is a plain
 * string, a list of strings, or a function that builds a sentence around a name or host. No entry
 * is derived from a setting, so facts such as the 6 characters of the sign-in code must be changed
 * by hand in both languages. The wording is plain text without markup.
 */
const vi = {
  askTitle: 'Cho phép đăng nhập?',
  askingDevice: 'Máy muốn đăng nhập',
  namelessDevice: 'Một máy tính không cho biết tên',
  shownCode: 'Mã hiện trên máy đó',
  name: 'Tên của bạn',
  email: 'Email (không bắt buộc)',
  accountHint: 'Tài khoản này nằm ngay trên máy tính của bạn.',
  // Says the same as `accountHint`, and adds that the named provider is not needed. The two are
  // alternatives: shown together they would repeat the first sentence. The name goes into the
  // sentence as it is given, so an empty one would leave a gap before the full stop.
  withoutProvider: (provider: string) =>
    `Tài khoản này nằm ngay trên máy tính của bạn, không cần đến ${provider}.`,
  signIn: 'Đăng nhập',
  somebodyElse: 'Người khác',
  invalidAccount: 'Hãy nhập tên của bạn. Email có thể để trống, nếu nhập thì phải đúng dạng.',
  allow: 'Cho phép đăng nhập',
  deny: 'Từ chối',

  authorizedTitle: 'Đã đăng nhập',
  authorized: 'Bạn có thể đóng trang này và quay lại Quorvane Tools.',
  deniedTitle: 'Đã từ chối',
  denied: 'Máy đó không được đăng nhập. Bạn có thể đóng trang này.',
  goneTitle: 'Trang này không còn dùng được',
  gone: 'Lượt đăng nhập đã hết hạn hoặc đã bị huỷ. Hãy quay lại ứng dụng và bấm đăng nhập lần nữa.',

  connectTitle: 'Kết nối Google Drive?',
  connect: 'Quorvane Tools sẽ sao lưu video và giọng đọc của bạn vào đây, và mở các file bạn chọn.',
  driveEmail: 'Email của Drive',
  driveHint: 'Drive này nằm ngay trên máy tính của bạn. Không có gì được gửi tới Google.',
  invalidEmail: 'Hãy nhập một địa chỉ email đúng dạng.',
  connectDrive: 'Kết nối',
  pickTitle: 'Chọn file trong Drive',
  noFiles: 'Chưa có file nào thuộc loại này trong Drive.',
  addFiles: 'Thêm file từ máy tính',
  nothingPicked: 'Hãy chọn ít nhất một file.',
  pick: 'Dùng các file này',
  cancel: 'Huỷ',
  backTitle: 'Quay lại ứng dụng',
  back: 'Bạn có thể đóng trang này và quay lại Quorvane Tools.',
  backWithFiles:
    'Nếu trình duyệt hỏi, hãy cho phép mở ứng dụng. Nếu không có gì xảy ra, hãy bấm nút để đưa các file bạn chọn vào ứng dụng.',
  // A function because the name of the application stands inside the label: 'Demo' gives 'Mở
  // Demo'. The sentences in `backWithFiles` and `noHandler` speak of clicking a button, so they
  // make sense only next to one.
  openApplication: (name: string) => `Mở ${name}`,
  noHandler:
    'Nếu trình duyệt hỏi, hãy cho phép mở ứng dụng. Nếu không có gì xảy ra, hãy bấm nút lần nữa, hoặc tự quay lại ứng dụng.',
  pageGone:
    'Trang đã hết hạn hoặc ứng dụng đã khởi động lại. Hãy quay lại ứng dụng và thử lần nữa.',

  // The curly quotes belong to the wording and set the name apart from the word before it, so
  // callers pass the bare name. 'Blue' gives: Team “Blue”.
  teamTitle: (name: string) => `Team “${name}”`,
  team: 'Ai ở trong team của bạn đều thấy các mẫu tiêu đề mà bạn chia sẻ với cả team, sau khi họ đổi sang team này trong menu tài khoản.',
  teamMembers: 'Trong team',
  teamOwner: 'Bạn',
  letGo: 'Cho rời team',
  takeIn: 'Thêm người vào team',
  take: 'Thêm vào',
  nobodyElse:
    'Chưa có ai khác từng đăng nhập trên máy này. Người bạn muốn thêm cần đăng nhập ở đây một lần, sau đó bạn tải lại trang này.',
  everybodyIn: 'Ai từng đăng nhập trên máy này cũng đã ở trong team.',

  codeTitle: 'Đăng nhập bằng mã',
  code: 'Mã 6 ký tự hiện trên máy muốn đăng nhập',
  wrongCode: 'Mã không đúng hoặc đã hết hạn. Kiểm tra lại mã trên máy kia rồi thử lại.',
  continue: 'Tiếp tục',

  termsTitle: 'Điều khoản sử dụng',
  terms: [
    'Dịch vụ này là một phần của Quorvane Tools. Nó chạy ngay trên máy tính của bạn và chỉ trả lời các chương trình trên máy này.',
    'Tài khoản không có mật khẩu: ai vào được máy tính bằng tên người dùng của bạn thì cũng đăng nhập được.',
    'Những gì bạn làm ra là của bạn. Bạn chịu trách nhiệm về nguồn mình lấy và video mình đăng.',
  ],
  prohibitedTitle: 'Các hành vi bị cấm',
  prohibited: [
    'tải xuống hoặc đăng lại video của người khác khi họ chưa cho phép',
    'dùng hình ảnh hoặc giọng của một người khi người đó chưa đồng ý',
    'làm những gì pháp luật hoặc quy định của TikTok không cho phép',
  ],
  privacyTitle: 'Chính sách bảo mật',
  privacyIntro: 'Dịch vụ này chỉ lưu dữ liệu trên máy tính của bạn và không gửi đi đâu. Nó lưu:',
  privacyIntroWithModel: 'Mọi thứ khác chỉ được lưu trên máy tính của bạn. Dịch vụ này lưu:',
  // Tells the user exactly what leaves the computer, so it has to change, in both languages,
  // whenever the request to the assistant carries something else. It belongs with
  // `privacyIntroWithModel`, whose opening words, "everything else", refer back to this paragraph.
  // `privacyIntro` says that nothing is sent anywhere and would contradict it. The host is a
  // parameter so that the text names the one really in use.
  privacySent: (host: string) =>
    `Khi bạn nhờ trợ lý AI trong mục Dựng video, dịch vụ gửi tới ${host}: những gì bạn gõ; các tin nhắn trước đó trong cùng cuộc trò chuyện và những thay đổi đã làm theo đó; tên file và thời gian của các clip trên timeline, chữ trên video và kiểu của chữ; bạn đang chọn clip nào và thanh chạy đang ở đâu; và lời nói nghe được trong các clip. Video, hình ảnh và âm thanh không được gửi đi.`,
  privacyKept: [
    'tên và email mà bạn đã nhập, các team và thông báo của bạn',
    'tên của những máy vừa xin đăng nhập, và dấu vết để nhận ra máy đã đăng nhập',
    'các file bạn đã sao lưu thử hoặc thêm vào Drive dùng thử',
    'mã giới thiệu và tuyến cộng tác viên của bạn, cùng tài khoản ngân hàng mà bạn nhập để rút tiền',
    'gần đây bạn dùng những màn hình và chức năng nào, trong bao lâu, trên máy nào',
    'tên các tài khoản TikTok dùng thử, và những gì đã đăng thử, trừ chính các video',
    'những lỗi gần đây của ứng dụng và các lượt đăng lên TikTok, có thể kèm tên và đường dẫn của file',
  ],
  privacyFolder: 'Tất cả nằm trong thư mục này:',
  privacyDelete: 'Muốn xoá hết, hãy thoát ứng dụng rồi xoá thư mục đó.',
}

/**
 * Without `as const`, TypeScript widens each entry of `vi` to `string`, `string[]` or a function
 * type. The type therefore demands the same keys and kinds of values, but not the Vietnamese
 * wording itself. With `as const` no translation would fit. A key added to `vi` becomes required
 * of every object declared as `Texts`.
 */
export type Texts = typeof vi

/**
 * The annotation makes the compiler report a key that is missing here, and also one that `vi` does
 * not have. It does not compare the lengths of `terms`, `prohibited` and `privacyKept`, since they
 * are plain string arrays: a fourth item added to the Vietnamese `terms` alone would still
 * compile, and English readers would not see it.
 */
const en: Texts = {
  askTitle: 'Allow this sign-in?',
  askingDevice: 'The computer that wants to sign in',
  namelessDevice: 'A computer that gave no name',
  shownCode: 'The code that it shows',
  name: 'Your name',
  email: 'Email (optional)',
  accountHint: 'This account is kept on your own computer.',
  // The parameter needs no type of its own, as it takes `string` from `Texts`. TypeScript also
  // accepts a function with fewer parameters, so a translation that forgot the provider would
  // compile without complaint.
  withoutProvider: (provider) =>
    `This account is kept on your own computer; ${provider} is not needed.`,
  signIn: 'Sign in',
  somebodyElse: 'Somebody else',
  invalidAccount:
    'Enter your name. You can leave the email empty, but it must be valid if you enter one.',
  allow: 'Allow sign-in',
  deny: 'Deny',

  authorizedTitle: 'You are signed in',
  authorized: 'You can close this page and go back to Quorvane Tools.',
  deniedTitle: 'Sign-in denied',
  denied: 'That computer was not signed in. You can close this page.',
  goneTitle: 'This page no longer works',
  gone: 'The sign-in has expired or was cancelled. Go back to the app and sign in again.',

  connectTitle: 'Connect Google Drive?',
  connect:
    'Quorvane Tools will back up your videos and voiceovers here, and open files that you pick.',
  driveEmail: 'Email of the Drive',
  driveHint: 'This Drive is kept on your own computer. Nothing is sent to Google.',
  invalidEmail: 'Enter a valid email address.',
  connectDrive: 'Connect',
  pickTitle: 'Pick files from Drive',
  noFiles: 'There are no files of this kind in the Drive yet.',
  addFiles: 'Add files from this computer',
  nothingPicked: 'Pick at least one file.',
  pick: 'Use these files',
  cancel: 'Cancel',
  backTitle: 'Back to the app',
  back: 'You can close this page and go back to Quorvane Tools.',
  backWithFiles:
    'If the browser asks, allow it to open the app. If nothing happens, click the button to bring your files into the app.',
  // Each language places the name in its own word order, which is why whole sentences are built
  // here and not joined from pieces by the caller. 'Demo' gives 'Open Demo'.
  openApplication: (name) => `Open ${name}`,
  noHandler:
    'If the browser asks, allow it to open the app. If nothing happens, click the button again, or go back to the app yourself.',
  pageGone: 'It has expired, or the app was started again. Go back to the app and try once more.',

  // Gives the same result as its Vietnamese counterpart, because the word "Team" is used in both.
  // It still has to be present, since `Texts` requires every key.
  teamTitle: (name) => `Team “${name}”`,
  team: 'Everybody in your team sees the title templates that you share with the whole team, once they have switched to it in their account menu.',
  teamMembers: 'In the team',
  teamOwner: 'You',
  letGo: 'Remove',
  takeIn: 'Add somebody',
  take: 'Add',
  nobodyElse:
    'Nobody else has signed in on this computer yet. The person you want to add must sign in here once. Then reload this page.',
  everybodyIn: 'Everybody who has signed in on this computer is in your team.',

  codeTitle: 'Sign in with a code',
  code: 'The 6-character code on the computer that wants to sign in',
  wrongCode: 'Wrong or expired code. Check the code on the other computer and try again.',
  continue: 'Continue',

  termsTitle: 'Terms of Use',
  terms: [
    'This service is a part of Quorvane Tools. It runs on your own computer and answers programs on this computer only.',
    'Accounts have no password: whoever uses this computer under your user name can sign in.',
    'What you make is yours. You answer for the footage that you take and the videos that you post.',
  ],
  prohibitedTitle: 'Prohibited uses',
  prohibited: [
    "to download or post other people's videos without their permission",
    "to use anyone's likeness or voice without their consent",
    "to do what the law or TikTok's rules forbid",
  ],
  privacyTitle: 'Privacy Policy',
  privacyIntro:
    'This service keeps data on your own computer only, and sends it nowhere. It keeps:',
  privacyIntroWithModel: 'All else is kept on your own computer only. This service keeps:',
  // Must list the same data as the Vietnamese paragraph, as no check compares the meaning of the
  // two. The closing promise that no video, picture or sound is sent holds only as long as the
  // request carries nothing but text.
  privacySent: (host) =>
    `When you ask the AI assistant of the video editor for something, this service sends to ${host}: what you type; the earlier messages of the same chat, and what was changed for them; the file names and times of the clips on the timeline, the texts on the video and how they look; which clips are selected, and where the playhead stands; and the words that are heard in the clips. No video, picture or sound is sent.`,
  privacyKept: [
    'the name and email that you entered, your teams and notifications',
    'the names of computers that have just asked to sign in, and what a signed-in one is recognized by',
    'the files that you backed up on trial or added to the trial Drive',
    'your referral code and network of collaborators, and the bank account that you entered for withdrawals',
    'which screens and functions you used lately, for how long, and on which computer',
    'the names of TikTok accounts that were tried out, and what was posted, but not the videos',
    'recent failures of the app and uploads to TikTok, which may name files and their folders',
  ],
  privacyFolder: 'All of it is in this folder:',
  privacyDelete: 'To delete everything, quit the app and then delete that folder.',
}

/**
 * The property names are the language codes by which a language is picked. Both values have the
 * type `Texts`, so code that holds either can read any entry without asking which language it got.
 * A further language needs an object annotated with `Texts` and its own name here.
 */
export const texts = { vi, en }
