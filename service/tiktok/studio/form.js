/*
 * Holds the state of the upload page in one object and draws the page from it. openForm lays out
 * the empty sections and the caption editor; after that, change() stores new values and calls
 * draw(), which makes the markup of each part anew and lets fill() skip what is the same. The
 * controls carry data attributes that the click listener in actions.js reads. Until openForm has
 * run there is neither a caption nor a section, so draw, change and mayPost must wait for it.
 */
import { captionEditor } from './caption.js'
import { escapeHtml, fill, find, pageData } from './dom.js'
import { earliest, PICKERS } from './pickers.js'

/**
 * The order is that of the list on the page, not of the numbers. The numbers are what is stored,
 * sent and compared: draw() locks branded content while the audience is 1.
 */
export const AUDIENCES = [
  { value: 0, name: pageData.isPrivate ? 'Followers' : 'Everyone', more: '' },
  { value: 2, name: 'Friends', more: 'Followers you follow back' },
  { value: 1, name: 'Only you', more: '' },
]
const LONGEST_CAPTION = 4000

/**
 * The page data must name a key of PICKERS, or drawing the schedule fails for want of fields.
 */
export const picker = PICKERS[/** @type {keyof typeof PICKERS} */ (pageData.pickers)]

/** What the page was filled in with. */
export const form = {
  status: /** @type {'uploading' | 'uploaded' | 'failed'} */ ('uploading'),
  name: '',
  size: 0,
  progress: 0,
  videoId: '',
  visibility: Number(localStorage.getItem('visibility') ?? 0),
  isOpen: false,
  allowComment: true,
  allowReuse: true,
  isLong: false,
  discloseContent: false,
  yourBrand: false,
  brandedContent: false,
  aiGenerated: false,
  isScheduled: false,
  date: earliest(),
  isPosting: false,
  /** Nothing is lost any more when the page is left. */
  isOver: false,
  problem: '',
}
/** @type {ReturnType<typeof captionEditor>} */
export let caption

/** @typedef {'allowComment' | 'allowReuse' | 'discloseContent' | 'yourBrand' | 'brandedContent' | 'aiGenerated'} Setting */

const checkbox = (/** @type {Setting} */ setting, /** @type {string} */ name, isLocked = false) =>
  `<label class="Checkbox__root choice" data-act="${isLocked ? '' : 'toggle'}" data-setting="${setting}" aria-checked="${form[setting]}" aria-disabled="${isLocked}"><i class="mark"></i>${name}</label>`

const toggle = (/** @type {Setting} */ setting, /** @type {string} */ name) =>
  `<span class="name">${name}</span><button type="button" role="switch" aria-checked="${form[setting]}" data-act="toggle" data-setting="${setting}"><i class="mark"></i></button>`

const statusText = () => {
  if (form.status === 'failed') return "Couldn't upload"
  // Megabytes are decimal here: 2,345,678 bytes show as 2.35 MB.
  if (form.status === 'uploaded') return `Uploaded (${(form.size / 1e6).toFixed(2)} MB)`
  return `Uploading <b>${form.progress}%</b> <button type="button" data-act="cancel">Cancel</button>`
}

const radio = (
  /** @type {string} */ value,
  /** @type {string} */ name,
  /** @type {boolean} */ isOn,
) =>
  `<label class="choice" data-act="when" data-value="${value}"><input type="radio" name="postSchedule" value="${value}" ${isOn ? 'checked' : ''} /><i class="mark"></i><span>${name}</span></label>`

/**
 * A caption of exactly 4000 UTF-16 units still passes, and an emoji usually takes two or more.
 * Disclosure needs at least one of the two brand boxes; while it is off, they don't count.
 */
export const mayPost = () =>
  form.status === 'uploaded' &&
  caption.text().length <= LONGEST_CAPTION &&
  (!form.discloseContent || form.yourBrand || form.brandedContent)

/**
 * The editor itself is left out, and only its counter is filled, so that a redraw doesn't take the
 * cursor away while someone types.
 */
export function draw() {
  fill('[data-e2e=upload_status_container]', `<h2>${escapeHtml(form.name)}</h2>${statusText()}`)
  fill('.counter', `${caption.text().length}/${LONGEST_CAPTION}`)
  const audience = AUDIENCES.find(({ value }) => value === form.visibility)
  fill(
    '[data-e2e=video_visibility_container]',
    `<span class="name">Who can see this post</span><button type="button" role="combobox" aria-haspopup="listbox" data-act="audience">${audience?.name}</button>`,
  )
  fill(
    '[data-e2e=schedule_container]',
    `<span class="name">When to post</span>${radio('post_now', 'Now', !form.isScheduled)}${radio('schedule', 'Schedule', form.isScheduled)}${form.isScheduled ? picker.fields(form.date) : ''}`,
  )
  // Closing this part removes its controls from the page, but their values stay in form and are
  // posted all the same. A locked checkbox gets an empty data-act, which matches no action, so a
  // press on it changes nothing.
  fill(
    '.advanced',
    form.isOpen
      ? `<div data-e2e="user_perm_container"><span class="name">Allow users to</span>${checkbox('allowComment', 'Comment')}${checkbox('allowReuse', 'Reuse of content', form.isLong)}</div>
        <div data-e2e="disclose_content_container">${toggle('discloseContent', 'Disclose post content')}${form.discloseContent ? checkbox('yourBrand', 'Your brand') + checkbox('brandedContent', 'Branded content', form.visibility === 1) : ''}</div>
        <div data-e2e="aigc_container">${toggle('aiGenerated', 'AI-generated content')}</div>`
      : '',
  )
  fill(
    '[data-e2e=advanced_settings_container]',
    `<button type="button" data-act="more">${form.isOpen ? 'Show less' : 'Show more'}</button>`,
  )
  // These are mere attributes and the button still takes clicks, which is why the post action asks
  // mayPost again.
  const state = `aria-disabled="${!mayPost()}" data-disabled="${!mayPost()}" data-loading="${form.isPosting}"`
  fill(
    '.ends',
    `<button type="button" data-e2e="${pageData.postButton}" data-act="post" ${state}>${form.isScheduled ? 'Schedule' : 'Post'}</button>
    <button type="button" data-e2e="save_draft_button">Save draft</button>
    <button type="button" data-e2e="discard_post_button" data-act="discard">Discard</button>`,
  )
  fill('.toast', escapeHtml(form.problem))
}

/** @param {Partial<typeof form>} change */
export function change(change) {
  Object.assign(form, change)
  draw()
}

/** @param {File} file */
export function openForm({ name, size }) {
  // From here on the name is set, and with it the beforeunload listener in upload.js asks before
  // the page is left.
  Object.assign(form, { name, size })
  find('#studio').innerHTML = `
    <section data-e2e="upload_status_container"></section>
    <section data-e2e="caption_container"><h3>Description</h3><div contenteditable="true" role="combobox" spellcheck="false"></div><small class="counter"></small></section>
    <section data-e2e="video_visibility_container"></section>
    <section data-e2e="schedule_container"></section>
    <section class="advanced"></section>
    <section data-e2e="advanced_settings_container"></section>
    <section class="status-result" data-show="false"></section>
    <p class="toast" role="status"></p>
    <section class="ends"></section>`
  // The editor's callback may only draw once caption is assigned, since draw() reads its text.
  caption = captionEditor(() => caption && draw())
  draw()
}
