/**
 * Holds what the user reads when the assistant can't do something, once in Vietnamese and once in
 * English. The route picks a language, then a text by key: the model's problems are looked up by
 * their ModelProblem name, and `byHand` by the name that followRules returns. A new problem or
 * by-hand case therefore needs a text under the same key in both languages.
 */
const vi = {
  // The clause is the first that no rule knew, or the first 80 characters and "…" of a request
  // that is over 300 long. The examples must stay requests that the rules in editRules understand,
  // since users will copy them.
  notUnderstood: (clause: string) =>
    `Mình chưa hiểu “${clause}” nên chưa thay đổi gì. Hiện mình chỉ làm được vài việc, ví dụ: thêm "99k" màu vàng ở cuối; làm màu ấm hơn; dồn khít các clip; lấp đầy khung; tắt tiếng video.`,
  // The comma in the example shows why quotes matter: without them the request is split there, and
  // "chỉ hôm nay" is left as a clause that no rule knows.
  needsQuotes: (clause: string) =>
    `Mình chưa rõ “${clause}” nên chưa thay đổi gì. Hãy đặt chữ cần hiện trên video vào ngoặc kép, ví dụ: thêm chữ "Giảm giá 50%, chỉ hôm nay" màu đỏ ở đầu video.`,
  byHand: {
    undo: 'Muốn bỏ thay đổi vừa rồi, hãy bấm nút Hoàn tác (mũi tên cong) ở trên cùng.',
    subtitles:
      'Muốn có phụ đề, hãy bấm vào một clip có tiếng nói trên timeline, rồi dùng mục Phụ đề tự động ngay bên dưới.',
    music: 'Muốn có nhạc, hãy mở mục “Video, ảnh, nhạc”, thêm file nhạc rồi kéo xuống timeline.',
    text: 'Muốn đổi màu, cỡ chữ hay xoá chữ, hãy bấm vào chữ đó trên timeline rồi chỉnh ở bảng bên cạnh.',
  },
  cannotRewrite: 'Mình chưa viết lại được. Bạn thử Caption hoặc Kịch bản nhé.',
  wrongKey: 'Trợ lý AI không nhận khoá truy cập. Hãy báo cho người đã cài trợ lý.',
  busy: 'Trợ lý AI đang quá tải hoặc đã hết lượt dùng. Thử lại sau ít phút.',
  slow: 'Trợ lý AI trả lời quá lâu. Hãy thử yêu cầu cụ thể hơn.',
  refused: 'Trợ lý AI từ chối yêu cầu.',
  unreachable: 'Không kết nối được trợ lý AI. Kiểm tra mạng rồi thử lại.',
  unreadable:
    'Có thứ khác trả lời thay cho trợ lý AI. Hãy kiểm tra mạng, hoặc báo cho người đã cài trợ lý.',
  silent: 'Trợ lý AI không viết gì cả. Hãy thử lại, hoặc nói theo cách khác.',
  cutOff:
    'Trợ lý AI mới trả lời được một nửa thì hết chỗ viết, nên câu trả lời không dùng được. Hãy yêu cầu ít hơn trong một lần.',
}

/**
 * The type makes the compiler refuse a key that is missing here or unknown in `vi`, also within
 * `byHand`.
 */
const en: typeof vi = {
  notUnderstood: (clause) =>
    `I didn't understand “${clause}”, so nothing was changed. For now I only know a few things, such as: add "99k" in yellow at the end; make the colors warmer; close the gaps; fill the frame; mute the video.`,
  // Typed as it stands, the example gives the content "50% off, only today" with colour #ff5470,
  // from second 0 for the usual 4 seconds.
  needsQuotes: (clause) =>
    `I wasn't sure about “${clause}”, so nothing was changed. Put the words for the video between quotes, such as: add the text "50% off, only today" in red at the start.`,
  byHand: {
    undo: 'To take back the last change, click Undo (the curved arrow) at the top.',
    subtitles:
      'For subtitles, click a clip on the timeline in which somebody speaks, then use Auto subtitles just below.',
    music: 'For music, open Media, add a music file and drag it to the timeline.',
    text: 'To change the color or size of a text, or to delete it, click it on the timeline and use the panel beside it.',
  },
  cannotRewrite: "I can't rewrite text yet. Try a caption or a script.",
  wrongKey: 'The AI assistant refused its access key. Tell whoever set it up.',
  busy: 'The AI assistant is overloaded, or its quota is used up. Try again in a few minutes.',
  slow: 'The AI assistant took too long. Try to ask for something more specific.',
  refused: 'The AI assistant refused the request.',
  unreachable: "The AI assistant can't be reached. Check your internet connection, then try again.",
  unreadable:
    'Something else answered in place of the AI assistant. Check your internet connection, or tell whoever set it up.',
  silent: 'The AI assistant wrote nothing. Try again, or say it in another way.',
  cutOff:
    'The AI assistant ran out of room in the middle of its answer, so that is of no use. Ask for less at a time.',
}

/**
 * The result of languageOf is used as the key, so each language that it can return needs an entry.
 */
export const assistantTexts = { vi, en }
