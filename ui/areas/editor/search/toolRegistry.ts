/*
 * Lists what the tool search can find besides the timeline's commands: the editor's panels and the
 * sections of the inspector. Two tables hold the tab and the search words of each, and `toolsFor`
 * turns them into entries that share one shape. Panels can be opened at any time and are built
 * once, while sections are built per call, because what they need depends on the kind of clip and
 * the current language.
 */
import type { ParseKeys } from 'i18next'
import { i18n } from '../../../i18n/i18n'
import type { ClipKind } from '../document/editorDocument'
import { type InspectorTool, inspectorTools } from '../inspector/inspectorTools'
import { type EditorPanel, openPanel, toolFocus } from '../work/editorView'

/**
 * Narrows the search down. It is separate from `group`, which is shown as a badge: 'fade' belongs
 * to the group 'time' but is found under the tab 'motion'.
 */
export type ToolTab = 'look' | 'motion' | 'sound' | 'text'

interface Findable {
  tab: ToolTab
  /** What users call it too, in either language. */
  keywords: string
}

/**
 * Sections name their own group; the panels all get the group 'panel' further down.
 */
interface FindableSection extends Findable {
  group: 'frame' | 'look' | 'time' | 'sound' | 'text'
}

/**
 * The type asks for an entry per panel, so a new panel doesn't compile until it can be found.
 * Accents may be written as usual, as `matchTools` strips them from both sides. It looks for each
 * word of a query on its own, so 'voice-over' is found through 'voice' and 'over'. The order here
 * decides between panels that rank alike.
 */
const PANELS: Record<EditorPanel, Findable> = {
  media: {
    tab: 'look',
    keywords:
      'video ảnh hình media import thêm file quay màn hình screen record upload nhạc nền music song âm thanh sound audio lồng tiếng thuyết minh giọng đọc voice over voiceover narration',
  },
  text: {
    tab: 'text',
    keywords: 'chữ text tiêu đề title phụ đề caption nhấn mạnh highlight ghi chú',
  },
  graphics: {
    tab: 'text',
    keywords: 'sticker emoji hình khối shape mũi tên arrow vòng tròn khung đường kẻ',
  },
  effects: {
    tab: 'look',
    keywords:
      'hiệu ứng effect mờ blur đen trắng grayscale nâu cổ điển sepia âm bản invert đổi tông hue tối viền vignette nhiễu hạt grain',
  },
  transitions: {
    tab: 'motion',
    keywords:
      'chuyển cảnh transition trượt slide mờ dần fade bay vào xuất hiện biến đi hiệu ứng động animation bung ra pop chữ hình sticker',
  },
  ai: {
    tab: 'text',
    keywords:
      'ai chat chỉnh sửa bằng chat trợ lý caption hashtag hook kịch bản phụ đề tự động subtitle',
  },
  recipes: {
    tab: 'look',
    keywords: 'mẫu nhanh template recipe bắt trend điện ảnh cinematic sạch nét preset',
  },
}

/**
 * Also complete by its type, with one entry per inspector tool. These keywords are searched along
 * with the translated label and hint, so they matter most for words that those leave out, such as
 * the name in the other language.
 */
const SECTIONS: Record<InspectorTool, FindableSection> = {
  text: {
    group: 'text',
    tab: 'text',
    keywords: 'chữ text nội dung font cỡ chữ màu chữ viền nền chữ căn lề animation',
  },
  shape: {
    group: 'text',
    tab: 'text',
    keywords: 'hình khối shape kích thước viền bo góc màu nền mũi tên hiệu ứng động animation',
  },
  layout: {
    group: 'frame',
    tab: 'look',
    keywords:
      'bố cục layout transform vị trí position ngang dọc phóng to scale xoay rotate mờ opacity vừa khung lấp đầy cover contain viền đen',
  },
  crop: {
    group: 'frame',
    tab: 'look',
    keywords: 'cắt khung crop bỏ logo watermark thu gọn khung reframe',
  },
  pip: {
    group: 'frame',
    tab: 'look',
    keywords: 'ảnh trong ảnh pip picture in picture góc nhỏ overlay reaction',
  },
  color: {
    group: 'look',
    tab: 'look',
    keywords: 'màu color grade tông ấm warm lạnh cool đậm nét vivid punch mềm soft phai faded lut',
  },
  chroma: {
    group: 'look',
    tab: 'look',
    keywords: 'tách nền chroma key green screen phông xanh xoá nền background removal',
  },
  motion: {
    group: 'look',
    tab: 'motion',
    keywords: 'chuyển động motion zoom phóng to thu nhỏ ken burns rung lắc shake nhịp pulse',
  },
  playback: {
    group: 'time',
    tab: 'motion',
    keywords: 'phát lại playback đứng hình freeze tua ngược reverse chạy ngược',
  },
  speed: {
    group: 'time',
    tab: 'motion',
    keywords: 'tốc độ speed nhanh chậm slow motion quay chậm tăng tốc',
  },
  fade: {
    group: 'time',
    tab: 'motion',
    keywords: 'mờ dần fade in out hiện dần tắt dần',
  },
  sound: {
    group: 'sound',
    tab: 'sound',
    keywords: 'âm thanh sound volume âm lượng to nhỏ tắt tiếng mute tách tiếng detach',
  },
  audioFx: {
    group: 'sound',
    tab: 'sound',
    keywords: 'xử lý âm thanh giảm ồn denoise rõ giọng enhance giảm nhạc duck khử tiếng ồn',
  },
}

/** Something that the user can find by its name, or by other words for it. */
export interface ToolEntry extends Pick<Findable, 'keywords'> {
  /**
   * Prefixed by where the tool comes from. The prefix keeps the panel 'text' and the section
   * 'text' apart, as 'panel-text' and 'tool-text'.
   */
  id: string
  /**
   * Keys rather than texts, so that an entry built once still follows a later change of language.
   */
  labelKey: ParseKeys
  hintKey: ParseKeys
  group: FindableSection['group'] | 'panel' | 'timeline'
  /** Without one, it is found among all tools alone. */
  tab?: ToolTab
  /** What the user has to do first. */
  needs?: string
  /**
   * Called when the user picks the entry, which is possible only while `needs` is undefined.
   */
  open(): void
}

/**
 * Built when the module loads, which works because no text is translated here. The text panel
 * takes its hint from 'textPanel', since the key 'text' is used by the section of that name.
 */
const PANEL_TOOLS = (Object.keys(PANELS) as EditorPanel[]).map(
  (panel): ToolEntry => ({
    id: `panel-${panel}`,
    group: 'panel',
    ...PANELS[panel],
    labelKey: `videoEditor.panel.${panel}`,
    hintKey: `videoEditor.toolSearch.hint.${panel === 'text' ? 'textPanel' : panel}`,
    open: () => openPanel(panel),
  }),
)

/**
 * Also the order in which the kinds are named to the user. A kind left out here would be missing
 * from those sentences.
 */
const KINDS: ClipKind[] = ['video', 'image', 'audio', 'text', 'shape']

/** Names the clips that have this section. */
function clipNeeded(tool: InspectorTool): string {
  // Asks the inspector itself which kinds have the section, so the explanation can't drift from
  // what it shows.
  const kinds = KINDS.filter((kind) => inspectorTools(kind).includes(tool))
  if (kinds.length === KINDS.length) return i18n.t('videoEditor.toolSearch.needs.clip')
  const names = kinds.map((kind) => i18n.t(`videoEditor.toolSearch.kind.${kind}`))
  // Joins the names with the language's own 'or'. Green screen is for videos and images, which in
  // English gives 'Select a video or photo clip first.'
  const list = new Intl.ListFormat(i18n.language, { type: 'disjunction' })
  return i18n.t('videoEditor.toolSearch.needs.kind', { kinds: list.format(names) })
}

/**
 * Without a kind nothing is selected, so each section needs a clip. With one, only the sections
 * that the inspector lacks for that kind do: chroma is free for an image but not for an audio
 * clip.
 */
const sectionTool = (tool: InspectorTool, kind?: ClipKind): ToolEntry => ({
  id: `tool-${tool}`,
  ...SECTIONS[tool],
  labelKey: `videoEditor.toolSearch.label.${tool}`,
  hintKey: `videoEditor.toolSearch.hint.${tool}`,
  needs: kind && inspectorTools(kind).includes(tool) ? undefined : clipNeeded(tool),
  // Only sets which section is wanted; it opens nothing by itself.
  open: () => toolFocus.set(tool),
})

/** The panels, and all that can be changed of clips, be it not of one of this kind. */
export const toolsFor = (kind?: ClipKind): ToolEntry[] => [
  ...PANEL_TOOLS,
  ...(Object.keys(SECTIONS) as InspectorTool[]).map((tool) => sectionTool(tool, kind)),
]
