const vi = {
  notUnderstood: (clause: string) =>
    `Mình chưa hiểu “${clause}” nên chưa thay đổi gì. Khi chưa có mô hình ngôn ngữ, mình chỉ biết vài việc, ví dụ: thêm "99k" màu vàng ở cuối; làm màu ấm hơn; dồn khít các clip; lấp đầy khung; tắt tiếng video.`,
  needsQuotes: (clause: string) =>
    `Mình chưa rõ “${clause}” nên chưa thay đổi gì. Hãy đặt chữ cần hiện trên video vào ngoặc kép, ví dụ: thêm chữ "Giảm giá 50%, chỉ hôm nay" màu đỏ ở đầu video.`,
  cannotRewrite:
    'Mình chưa viết lại được: việc này cần một mô hình ngôn ngữ, mà dịch vụ chưa được cài đặt mô hình nào.',
  wrongKey: 'Mô hình ngôn ngữ không nhận khoá truy cập. Hãy kiểm tra khoá trong phần cài đặt.',
  busy: 'Mô hình ngôn ngữ đang quá tải hoặc đã hết lượt dùng. Thử lại sau ít phút.',
  slow: 'Mô hình ngôn ngữ trả lời quá lâu. Hãy thử yêu cầu cụ thể hơn.',
  refused: 'Mô hình ngôn ngữ từ chối yêu cầu.',
  unreachable: 'Không kết nối được mô hình ngôn ngữ. Kiểm tra mạng, và địa chỉ trong phần cài đặt.',
  unreadable:
    'Địa chỉ trong phần cài đặt có trả lời, nhưng không giống một mô hình ngôn ngữ. Hãy kiểm tra địa chỉ.',
  silent: 'Mô hình ngôn ngữ không viết gì cả. Hãy thử lại, hoặc nói theo cách khác.',
  cutOff:
    'Mô hình ngôn ngữ mới trả lời được một nửa thì hết chỗ viết, nên câu trả lời không dùng được. Hãy yêu cầu ít hơn trong một lần.',
}

const en: typeof vi = {
  notUnderstood: (clause) =>
    `I didn't understand “${clause}”, so nothing was changed. Without a language model I only know a few things, such as: add "99k" in yellow at the end; make the colours warmer; close the gaps; fill the frame; mute the video.`,
  needsQuotes: (clause) =>
    `I wasn't sure about “${clause}”, so nothing was changed. Put the words for the video between quotes, such as: add the text "50% off, only today" in red at the start.`,
  cannotRewrite:
    "I can't rewrite this: it takes a language model, and none is set up for the service.",
  wrongKey: 'The language model refused the access key. Check the key in the settings.',
  busy: 'The language model is overloaded, or its quota is used up. Try again in a few minutes.',
  slow: 'The language model took too long. Try to ask for something more specific.',
  refused: 'The language model refused the request.',
  unreachable:
    "The language model can't be reached. Check the network, and the address in the settings.",
  unreadable:
    'Something answers at the address in the settings, but not as a language model does. Check the address.',
  silent: 'The language model wrote nothing. Try again, or say it in another way.',
  cutOff:
    'The language model ran out of room in the middle of its answer, so that is of no use. Ask for less at a time.',
}

export const assistantTexts = { vi, en }
