/*
 * Answers presses in the studio page. One click listener on the document finds the nearest element
 * with a data-act and runs the entry of that name in ACTIONS, a table to which upload.js adds
 * entries while the page runs. Entries that alter the form pass their result to change(), which
 * stores it and redraws. Leaving for good sets form.isOver first, or the beforeunload listener in
 * upload.js would hold the page back.
 */
import { ask } from './dialogs.js'
import { append, isFirst, later, pageData, placeBelow } from './dom.js'
import { AUDIENCES, caption, change, draw, form, mayPost, picker } from './form.js'
import { closePanel, earliest, isTooSoon, pickDate, pickTime } from './pickers.js'

/** @typedef {import('./form.js').Setting} Setting */

/**
 * What a press does, by the element's `data-act`.
 * @type {Record<string, (element: HTMLElement) => unknown>}
 */
export const ACTIONS = {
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
    // isFirst stands last because it writes its mark: switching the label off must not use it up.
    // The mark stays after 'Not now' too, so the next press turns the label on without a question.
    if (setting === 'aiGenerated' && !form.aiGenerated && isFirst('ai-generated')) {
      const answer = await ask('Label this as AI-generated content?', ['Not now', 'Turn on'])
      if (answer !== 'Turn on') return
    }
    change({ [setting]: !form[setting] })
  },
  async audience(field) {
    if (document.querySelector('[role=listbox]')) return
    // Measured before the wait, for a redraw meanwhile may replace the field, and a detached
    // element measures as zero.
    const place = placeBelow(field)
    await later()
    const options = AUDIENCES.map(
      ({ value, name, more }) =>
        `<div role="option" class="option" data-value="${value}"><span>${name}</span>${more && `<small>${more}</small>`}</div>`,
    )
    const list = append(`<div class="popover" role="listbox">${options.join('')}</div>`, place)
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
  // The date goes in as a function because the time panel stays open over several presses, each
  // building on the last.
  pickTime: (field) => pickTime(picker, field, () => form.date, setDate),
  async post() {
    if (!mayPost()) return
    if (pageData.checks === 'running') {
      const text = "The check of your video isn't finished."
      const answer = await ask('Continue to post?', ['Cancel', 'Post now'], text)
      if (answer !== 'Post now') return
    }
    // The first press for a video shows the notice and stops; isFirst has then marked its id, so
    // the next press posts.
    if (pageData.checks === 'restricted' && isFirst(form.videoId)) {
      await ask('Content may be restricted', ['Close'], 'You can still post it.')
      return
    }
    await post()
  },
}

/** The fields show it later. @param {Date} date */
async function setDate(date) {
  // Stored before the wait, so that a quick second press in the time panel starts from this date,
  // not the old one.
  form.date = isTooSoon(date) ? earliest() : date
  await later()
  draw()
}

/** Pressed twice, it posts twice, as the real one may. */
async function post() {
  change({ isPosting: true, problem: '' })
  const { videoId, visibility, allowComment, allowReuse, discloseContent, aiGenerated } = form
  // scheduleTime is in seconds, cut to the whole minute: 150,000 ms gives floor(2.5) * 60 = 120.
  const body = {
    videoId,
    visibility,
    allowComment,
    discloseContent,
    aiGenerated,
    allowReuse: allowReuse && !form.isLong,
    caption: caption.text(),
    links: caption.links(),
    scheduleTime: form.isScheduled ? Math.floor(form.date.getTime() / 60_000) * 60 : null,
  }
  // A failed request and an answer that isn't JSON both become -1, which ends in the last branch
  // below.
  const answer = await fetch('/tiktok/web/project/post/v1/', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
    .then((response) => response.json())
    .catch(() => ({ status_code: -1 }))
  if (answer.status_code === 0) {
    form.isOver = true
    localStorage.removeItem('draft')
    await later()
    location.href = '/tiktokstudio/content'
  } else if (answer.status_code === 8) {
    form.isOver = true
    location.href = '/login'
  } else {
    const unknown = 'Something went wrong. You can try again or replace it with another video.'
    change({ isPosting: false, problem: answer.status_msg || unknown })
  }
}

function leave() {
  form.isOver = true
  localStorage.removeItem('draft')
  location.reload()
}

document.addEventListener('click', (event) => {
  const { target } = event
  if (!(target instanceof HTMLElement)) return
  const element = target.closest('[data-act]')
  if (element?.matches('label')) event.preventDefault() // it would press its input as well
  // Turning a calendar page has already removed the pressed panel, but closest still finds
  // data-panel within the detached part, so the new panel stays open.
  if (!target.closest('[data-panel]') && !element) closePanel()
  if (element instanceof HTMLElement) ACTIONS[element.dataset.act ?? '']?.(element)
})
