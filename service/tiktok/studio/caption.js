import { append, escapeHtml, find, later, placeBelow } from './dom.js'

const DEAF_MS = 600
const LISTED_MS = 400

/** What stands before the cursor and may become a tag or a name. */
const BEGUN = /([#@])([\p{L}\p{N}_.]+)$/u

/**
 * The editor of the caption. As in the real one, only what is typed counts: text that a script writes
 * into the page is taken back, and so is what comes too soon after everything was deleted.
 * @param {() => void} onChange
 */
export function captionEditor(onChange) {
  const editor = find('[data-e2e=caption_container] [contenteditable]')
  let kept = ''
  let deafUntil = 0
  /** @type {HTMLElement | undefined} */
  let list
  const text = () => {
    // biome-ignore lint/performance/useDomNodeTextContent: each line is an element of its own
    const shown = editor.innerText.replaceAll('\u00a0', ' ')
    // An empty one counts as two there.
    return shown.replace(/\n+/g, (breaks) => '\n'.repeat(Math.ceil(breaks.length / 2)))
  }

  const takeBack = new MutationObserver(() => {
    if (text() !== kept) write(kept)
  })
  /** @param {string} caption */
  function write(caption) {
    kept = caption
    editor.innerHTML = caption
      .split('\n')
      .map((line) => `<div>${escapeHtml(line) || '<br>'}</div>`)
      .join('')
    takeBack.takeRecords()
    onChange()
  }

  editor.addEventListener('beforeinput', (event) => {
    if (event.inputType.startsWith('insert') && Date.now() < deafUntil) event.preventDefault()
  })
  editor.addEventListener('input', () => {
    kept = text()
    if (kept === '') deafUntil = Date.now() + DEAF_MS
    closeList()
    void openList()
    onChange()
  })
  editor.addEventListener('keydown', (event) => {
    if (!list) return
    if (event.key === 'Enter') {
      event.preventDefault()
      list.querySelector('button')?.click()
    } else if (event.key === 'Escape') closeList()
  })
  takeBack.observe(editor, { childList: true, characterData: true, subtree: true })

  function closeList() {
    list?.remove()
    list = undefined
  }

  function begun() {
    const cursor = getSelection()
    const before = cursor?.anchorNode?.textContent?.slice(0, cursor.anchorOffset) ?? ''
    return BEGUN.exec(before)
  }

  /** The first entry is another one than what was typed. */
  async function openList() {
    const typed = begun()
    if (!typed) return
    await later(LISTED_MS)
    const [tag, sign, name = ''] = typed
    if (list || begun()?.[0] !== tag) return
    const names = [`${name}trend`, name, `${name}2027`]
    const entries = names.map((entry) =>
      sign === '#'
        ? `<button type="button" class="hashtag-suggestion-item"><span class="hash-tag-topic">${escapeHtml(entry)}</span> <small>1.2M posts</small></button>`
        : `<button type="button"><span>${escapeHtml(entry)}</span></button>`,
    )
    const kind = sign === '#' ? 'hashtag-list' : 'mention-list-popover'
    list = append(`<div class="popover ${kind}">${entries.join('')}</div>`, placeBelow(editor))
    for (const [index, button] of list.querySelectorAll('button').entries()) {
      button.addEventListener('mousedown', (event) => event.preventDefault()) // keeps the cursor
      button.addEventListener('click', () => choose(`${sign}${names[index]}`, tag.length))
    }
  }

  /** @param {string} tag @param {number} typedLength */
  function choose(tag, typedLength) {
    closeList()
    const cursor = getSelection()
    const range = cursor?.rangeCount ? cursor.getRangeAt(0) : null
    if (!cursor || !range) return
    range.setStart(range.endContainer, range.endOffset - typedLength)
    range.deleteContents()
    const mention = document.createElement('span')
    mention.className = 'mention'
    mention.contentEditable = 'false' // what is typed next is no part of it
    mention.textContent = tag
    const space = document.createTextNode('\u00a0')
    range.insertNode(space)
    range.insertNode(mention)
    cursor.collapse(space, 1)
    kept = text()
    onChange()
  }

  const links = () =>
    Array.from(editor.querySelectorAll('.mention'), ({ textContent }) => textContent)
  return { text: () => kept, links, write }
}
