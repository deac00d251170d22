/*
 * Lists the posts from the page data and lets them be deleted. A spacer has the height of all
 * rows, so the scrollbar is right, while each scroll draws only the few rows near the visible
 * part. The posts are read once, so a deletion reloads the page to show the new list.
 */
import { escapeHtml, find, pageData } from './dom.js'

const ROW_PX = 72
/** No more rows than these are ever in the page. */
const SHOWN_ROWS = 8

const AUDIENCES = { everyone: 'Everyone', friends: 'Friends', only_you: 'Only you' }

/** @type {import('../siteState').SitePost[]} */
const posts = pageData.posts
const timeText = (/** @type {number} */ time) =>
  new Date(time).toLocaleString('en-US', { dateStyle: 'medium', timeStyle: 'short' })

/** @param {import('../siteState').SitePost} post */
const row = ({ id, username, caption, whoCanWatch, postedAt, scheduledFor, file }) => `
  <div class="row">
    <a data-tt="components_PostInfoCell_a" href="/@${username}/video/${id}">${escapeHtml(caption) || escapeHtml(file.name)}</a>
    <button type="button" data-delete="/@${username}/video/${id}">Delete</button>
    <small>${scheduledFor ? `Scheduled: ${timeText(scheduledFor)}` : timeText(postedAt)} · ${AUDIENCES[whoCanWatch]}</small>
  </div>`

const main = find('#posts')
main.innerHTML = `<h1>Posts</h1>${posts.length === 0 ? '<p>No posts yet</p>' : ''}<div class="rows"><div style="height:${posts.length * ROW_PX}px"></div></div>`
const rows = find('.rows')
const inside = /** @type {HTMLElement} */ (rows.firstElementChild)
function draw() {
  // Starts one row above the visible ones: at scrollTop 300, floor(300 / 72) - 1 = 3, so rows 3 to
  // 10 are drawn below a padding of 216px.
  const first = Math.max(0, Math.floor(rows.scrollTop / ROW_PX) - 1)
  inside.innerHTML = posts
    .slice(first, first + SHOWN_ROWS)
    .map(row)
    .join('')
  inside.style.paddingTop = `${first * ROW_PX}px`
}
rows.addEventListener('scroll', draw)
rows.addEventListener('click', async ({ target }) => {
  const address = /** @type {HTMLElement} */ (target).dataset.delete
  if (!address) return
  await fetch(address, { method: 'DELETE' })
  location.reload()
})
draw()
