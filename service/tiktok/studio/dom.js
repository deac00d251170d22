/** What the service tells this page. */
export const pageData = JSON.parse(document.body.dataset.page ?? '{}')

/** The real page, too, shows a change only a while after the click. */
export const later = (ms = 250) => new Promise((resolve) => setTimeout(resolve, ms))

/** @param {unknown} text */
export const escapeHtml = (text) =>
  String(text).replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** @param {string} selector */
export const find = (selector) => /** @type {HTMLElement} */ (document.querySelector(selector))

/**
 * Adds an element at the end of the page.
 * @param {string} markup
 * @param {Partial<CSSStyleDeclaration>} [place]
 */
export function append(markup, place = {}) {
  document.body.insertAdjacentHTML('beforeend', markup)
  const element = /** @type {HTMLElement} */ (document.body.lastElementChild)
  Object.assign(element.style, place)
  return element
}

/** Asked before anything is drawn anew. @param {Element} element */
export function placeBelow(element) {
  const { left, bottom } = element.getBoundingClientRect()
  return { left: `${left + scrollX}px`, top: `${bottom + scrollY}px` }
}

/** Draws anew what has changed, so that elements which were found before are gone. */
export function fill(/** @type {string} */ selector, /** @type {string} */ markup) {
  const element = find(selector)
  if (drawn.get(element) === markup) return
  drawn.set(element, markup)
  element.innerHTML = markup
}

/** @type {WeakMap<Element, string>} */
const drawn = new WeakMap()

/** Whether this happens for the first time in this browser. @param {string} what */
export function isFirst(what) {
  const isSo = localStorage.getItem(what) === null
  localStorage.setItem(what, 'seen')
  return isSo
}
