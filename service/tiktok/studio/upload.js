/*
 * Starts the studio page and takes a chosen video through its upload. start() draws the selection
 * page and adds the select action; a chosen file goes to upload(), which opens the form and then
 * measures, sends and names the video side by side, each reporting into the shared form. The draft
 * mark in localStorage is set at the beginning and outlives a reload, so the next start can tell
 * of an unposted video.
 */
import { ACTIONS } from './actions.js'
import { ask, showCookieBanner, showPuzzle, showTour } from './dialogs.js'
import { fill, find, isFirst, later, pageData } from './dom.js'
import { caption, change, form, openForm } from './form.js'

/** Longer videos can't be used again by others. */
const LONGEST_REUSED_SECS = 60

/** @param {File} file */
async function upload(file) {
  localStorage.setItem('draft', file.name)
  openForm(file)
  void measure(file)
  // Waits for both, so the result of the checks doesn't appear before the caption is filled in.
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
  // Takes off the last extension only: trip.day1.mp4 becomes trip.day1.
  caption.write(name.replace(/\.\w+$/, ''))
  showTour()
}

/** @param {File} file */
async function measure(file) {
  const video = document.createElement('video')
  video.src = URL.createObjectURL(file)
  video.onloadedmetadata = () => {
    URL.revokeObjectURL(video.src)
    // A video of exactly 60 seconds may still be reused.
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
  // Stays at 99 even when all bytes are sent, because the upload counts as done only with the
  // answer.
  request.upload.onprogress = ({ loaded, total }) =>
    change({ progress: Math.min(99, Math.floor((100 * loaded) / total)) })
  // loadend comes after failures as well, so the wait ends either way; without an answer the
  // status is 0, which counts as failed.
  await new Promise((ended) => {
    request.onloadend = ended
    request.send(file)
  })
  if (request.status === 200) {
    change({ status: 'uploaded', videoId: JSON.parse(request.responseText).videoId })
  } else change({ status: 'failed' })
}

addEventListener('beforeunload', (event) => {
  // Before a file is chosen the name is empty, and the page can be left freely.
  if (form.name && !form.isOver) event.preventDefault()
})

async function start() {
  await later(400)
  find('#studio').innerHTML = `
    <div class="local-draft"></div>
    <h1>Select video to upload</h1>
    <button type="button" data-act="select">Select video</button>
    <input type="file" accept="video/*" hidden />`
  const input = /** @type {HTMLInputElement} */ (find('input[type=file]'))
  // Added here because the hidden input exists only once the markup above is in the page.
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
