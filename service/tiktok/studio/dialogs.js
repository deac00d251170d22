import { append, escapeHtml, isFirst } from './dom.js'

/**
 * Asks with a dialog over the page, and answers the button that was pressed.
 * @param {string} title
 * @param {string[]} buttons
 * @returns {Promise<string>}
 */
export function ask(title, buttons, text = '') {
  const dialog = append(`<div class="cover"><div class="TUXModal" role="dialog">
    <h2>${escapeHtml(title)}</h2><p>${escapeHtml(text)}</p>
    ${buttons.map((button) => `<button type="button">${escapeHtml(button)}</button>`).join('')}
  </div></div>`)
  return pressed(dialog)
}

/** The first button that is pressed in an element, which then goes. @param {HTMLElement} element */
const pressed = (element, root = /** @type {ParentNode} */ (element)) =>
  new Promise((resolve) => {
    for (const button of root.querySelectorAll('button')) {
      button.addEventListener('click', () => {
        element.remove()
        resolve(button.textContent ?? '')
      })
    }
  })

/** Covers the lower end of the page, and so the Post button. */
export function showCookieBanner() {
  if (localStorage.getItem('cookies')) return
  const banner = append('<tiktok-cookie-banner></tiktok-cookie-banner>')
  const root = banner.attachShadow({ mode: 'open' })
  root.innerHTML =
    '<p>Allow the use of cookies?</p><button>Decline optional cookies</button><button>Allow all</button>'
  pressed(banner, root).then((answer) => localStorage.setItem('cookies', answer))
}

/** Swallows all clicks until it is answered. */
export function showTour() {
  if (!isFirst('tour')) return
  pressed(
    append(`<div class="react-joyride__overlay cover"><div class="react-joyride__tooltip" role="alertdialog">
      <h2>New editing features</h2><button type="button">Got it</button>
    </div></div>`),
  )
}

export function showPuzzle() {
  pressed(
    append(`<div id="captcha-verify-container" class="cover"><div>
      <h2>Verify to continue</h2><button type="button">I am a person</button>
    </div></div>`),
  )
}
