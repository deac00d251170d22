import { captionEditor } from './caption.js'
import { ask, showCookieBanner, showPuzzle, showTour } from './dialogs.js'
import { append, escapeHtml, fill, find, isFirst, later, pageData } from './dom.js'
import { closePanel, earliest, isTooSoon, PICKERS, pickDate, pickTime } from './pickers.js'

const AUDIENCES = [
  { value: 0, name: 'Everyone', more: '' },
  { value: 2, name: 'Friends', more: 'Followers you follow back' },
  { value: 1, name: 'Only you', more: '' },
]
const LONGEST_CAPTION = 4000
/** Longer videos can't be used again by others. */
const LONGEST_REUSED_SECS = 60

const picker = PICKERS[/** @type {'new' | 'old'} */ (pageData.pickers)]

const form = {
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
  problem: '',
}
/** @type {ReturnType<typeof captionEditor>} */
let caption
let isPosted = false

/** @typedef {'allowComment' | 'allowReuse' | 'discloseContent' | 'yourBrand' | 'brandedContent' | 'aiGenerated'} Setting */

const checkbox = (/** @type {Setting} */ setting, /** @type {string} */ name, isLocked = false) =>
  `<label class="Checkbox__root choice" data-act="${isLocked ? '' : 'toggle'}" data-setting="${setting}" aria-checked="${form[setting]}" aria-disabled="${isLocked}"><i class="mark"></i>${name}</label>`

const toggle = (/** @type {Setting} */ setting, /** @type {string} */ name) =>
  `<span class="name">${name}</span><button type="button" role="switch" aria-checked="${form[setting]}" data-act="toggle" data-setting="${setting}"><i class="mark"></i></button>`

const statusText = () => {
  if (form.status === 'failed') return "Couldn't upload"
  if (form.status === 'uploaded') return `Uploaded (${(form.size / 1e6).toFixed(2)} MB)`
  return `Uploading <b>${form.progress}%</b> <button type="button" data-act="cancel">Cancel</button>`
}

const radio = (
  /** @type {string} */ value,
  /** @type {string} */ name,
  /** @type {boolean} */ isOn,
) =>
  `<label class="choice" data-act="when" data-value="${value}"><input type="radio" name="postSchedule" value="${value}" ${isOn ? 'checked' : ''} /><i class="mark"></i><span>${name}</span></label>`

const mayPost = () =>
  form.status === 'uploaded' &&
  !form.isPosting &&
  caption.text().length <= LONGEST_CAPTION &&
  (!form.discloseContent || form.yourBrand || form.brandedContent)

function draw() {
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
  const state = `aria-disabled="${!mayPost()}" data-disabled="${!mayPost()}" data-loading="${form.isPosting}"`
  fill(
    '.ends',
    `<button type="button" data-e2e="post_video_button" data-act="post" ${state}>${form.isScheduled ? 'Schedule' : 'Post'}</button>
    <button type="button" data-e2e="save_draft_button">Save draft</button>
    <button type="button" data-e2e="discard_post_button" data-act="discard">Discard</button>`,
  )
  fill('.toast', escapeHtml(form.problem))
}

/** @param {Partial<typeof form>} change */
function change(change) {
  Object.assign(form, change)
  draw()
}

/** @type {Record<string, (element: HTMLElement) => unknown>} */
const ACTIONS = {
  async cancel() {
    const answer = await ask('Sure you want to cancel your upload?', ['No', 'Yes'])
    if (answer === 'Yes') leave()
  },
  async discard() {
    if ((await ask('Discard this post?', ['Not now', 'Discard'])) === 'Discard') leave()
  },
  async more() {
    await later()
    change({ isOpen: !form.isOpen })
  },
  async toggle({ dataset }) {
    const setting = /** @type {Setting} */ (dataset.setting)
    await later()
    if (setting === 'aiGenerated' && !form.aiGenerated && isFirst('ai-generated')) {
      const answer = await ask('Label this as AI-generated content?', ['Not now', 'Turn on'])
      if (answer !== 'Turn on') return
    }
    change({ [setting]: !form[setting] })
  },
  async audience(field) {
    if (document.querySelector('[role=listbox]')) return
    await later()
    const options = AUDIENCES.map(
      ({ value, name, more }) =>
        `<div role="option" class="option" data-value="${value}"><span>${name}</span>${more && `<small>${more}</small>`}</div>`,
    )
    const list = append(`<div class="popover" role="listbox">${options.join('')}</div>`)
    const { left, bottom } = field.getBoundingClientRect()
    Object.assign(list.style, { left: `${left + scrollX}px`, top: `${bottom + scrollY}px` })
    list.addEventListener('click', async ({ target }) => {
      const option = /** @type {HTMLElement} */ (target).closest('[role=option]')
      if (!(option instanceof HTMLElement)) return
      list.remove()
      await later()
      localStorage.setItem('visibility', option.dataset.value ?? '0')
      change({ visibility: Number(option.dataset.value) })
    })
  },
  async when({ dataset }) {
    const isScheduled = dataset.value === 'schedule'
    if (isScheduled && !localStorage.getItem('saved-for-schedule')) {
      const question = 'Allow your video to be saved for scheduled posting?'
      if ((await ask(question, ['Cancel', 'Allow'])) !== 'Allow') return
      localStorage.setItem('saved-for-schedule', 'yes')
    }
    await later()
    change({ isScheduled })
  },
  pickDate: (field) => pickDate(picker, field, form.date, setDate),
  pickTime: (field) => pickTime(picker, field, () => form.date, setDate),
  async post() {
    if (form.status !== 'uploaded' || find('[data-act=post]').dataset.disabled === 'true') return
    if (pageData.checks === 'running') {
      const text = "The check of your video isn't finished."
      const answer = await ask('Continue to post?', ['Cancel', 'Post now'], text)
      if (answer !== 'Post now') return
    }
    if (pageData.checks === 'restricted' && isFirst(form.videoId)) {
      await ask('Content may be restricted', ['Close'], 'You can still post it.')
      return
    }
    await post()
  },
}

const setDate = async (/** @type {Date} */ date) => {
  await later()
  change({ date: isTooSoon(date) ? earliest() : date })
}

async function post() {
  change({ isPosting: true, problem: '' })
  const { videoId, visibility, allowComment, allowReuse, discloseContent, aiGenerated } = form
  const body = {
    ...{ videoId, visibility, allowComment, discloseContent, aiGenerated },
    allowReuse: allowReuse && !form.isLong,
    caption: caption.text(),
    scheduleTime: form.isScheduled ? Math.floor(form.date.getTime() / 60_000) * 60 : null,
  }
  const answer = await fetch('/tiktok/web/project/post/v1/', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
    .then((response) => response.json())
    .catch(() => ({ status_code: -1 }))
  if (answer.status_code === 0) {
    isPosted = true
    localStorage.removeItem('draft')
    await later()
    location.href = '/tiktokstudio/content'
  } else if (answer.status_code === 8) {
    isPosted = true
    location.href = '/login'
  } else {
    const unknown = 'Something went wrong. You can try again or replace it with another video.'
    change({ isPosting: false, problem: answer.status_msg || unknown })
  }
}

function leave() {
  isPosted = true
  localStorage.removeItem('draft')
  location.reload()
}

/** @param {File} file */
async function upload(file) {
  localStorage.setItem('draft', file.name)
  Object.assign(form, { name: file.name, size: file.size })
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
  caption = captionEditor(() => caption && draw())
  draw()
  void measure(file)
  await Promise.all([send(file), prefill(file.name)])
  if (form.status !== 'uploaded') return
  const checks = find('.status-result')
  checks.textContent = pageData.checks === 'running' ? 'Checking…' : 'No issues found.'
  checks.dataset.show = 'true'
  await later()
  if (isFirst('content-checks')) {
    await ask('Turn on automatic content checks?', ['Cancel', 'Turn on'])
  }
}

/** The name of the file comes into the caption only after a while. @param {string} name */
async function prefill(name) {
  await later(500)
  caption.write(name.replace(/\.\w+$/, ''))
  showTour()
}

/** @param {File} file */
async function measure(file) {
  const video = document.createElement('video')
  video.src = URL.createObjectURL(file)
  video.onloadedmetadata = () => {
    URL.revokeObjectURL(video.src)
    const isLong = video.duration > LONGEST_REUSED_SECS
    if (isLong) change({ isLong, allowReuse: false })
  }
}

/** @param {File} file */
async function send(file) {
  // A tab that was never shown doesn't begin.
  while (document.hidden) {
    await new Promise((shown) =>
      document.addEventListener('visibilitychange', shown, { once: true }),
    )
  }
  const request = new XMLHttpRequest()
  request.open('PUT', `/upload/${encodeURIComponent(file.name)}`)
  request.upload.onprogress = ({ loaded, total }) =>
    change({ progress: Math.min(99, Math.floor((100 * loaded) / total)) })
  await new Promise((ended) => {
    request.onloadend = ended
    request.send(file)
  })
  if (request.status === 200) {
    change({ status: 'uploaded', videoId: JSON.parse(request.responseText).videoId })
  } else change({ status: 'failed' })
}

document.addEventListener('click', (event) => {
  const { target } = event
  if (!(target instanceof HTMLElement)) return
  const element = target.closest('[data-act]')
  if (element?.matches('label')) event.preventDefault() // it would press its input as well
  if (!target.closest('[data-panel]') && !element) closePanel()
  if (element instanceof HTMLElement) ACTIONS[element.dataset.act ?? '']?.(element)
})

addEventListener('beforeunload', (event) => {
  if (form.name && !isPosted) event.preventDefault()
})

async function start() {
  await later(400)
  find('#studio').innerHTML = `
    <div class="local-draft"></div>
    <h1>Select video to upload</h1>
    <button type="button" data-act="select">Select video</button>
    <input type="file" accept="video/*" hidden />`
  const input = /** @type {HTMLInputElement} */ (find('input[type=file]'))
  ACTIONS.select = () => input.click()
  input.addEventListener('change', () => {
    const file = input.files?.[0]
    if (file) void upload(file)
  })
  showCookieBanner()
  if (pageData.puzzle) showPuzzle()
  if (localStorage.getItem('draft')) showDraft()
}

/** What was uploaded and never posted; here it can only be thrown away. */
function showDraft() {
  fill(
    '.local-draft',
    `<div data-e2e="local_draft_container">A video you were editing wasn't saved. Continue editing?
      <button type="button" data-act="forget">Discard</button><button type="button">Continue</button></div>`,
  )
  ACTIONS.forget = async () => {
    if ((await ask('Discard this post?', ['Not now', 'Discard'])) !== 'Discard') return
    localStorage.removeItem('draft')
    fill('.local-draft', '')
  }
}

void start()
