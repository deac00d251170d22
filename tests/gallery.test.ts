/*
 * Drives the built gallery in a real browser, to check accessibility, layout, keyboard, touch and
 * sound. One server, one browser and one page serve all tests, so what a test leaves in the page
 * (theme, language, stubs, emulated media) is there for the next one. Tests go from page to page
 * with open, which changes the hash without loading the document anew, and that keeps the checker
 * axe in place. Since the screens animate and load on demand, most checks poll or wait for a
 * selector before they measure.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Browser, Page, Viewport } from 'puppeteer-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { pageFiles } from '../host/shell/pageFiles'
import { rootDir } from './support/application'
import { launchBrowser, patient } from './support/browser'

/**
 * The path of the script, which the browser loads as a file. An ES module has no require of its
 * own to look it up with.
 */
const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
/**
 * Serves what a build has put into dist/gallery, so the gallery has to be built before these tests
 * run.
 */
const server = createServer(pageFiles(join(rootDir, 'dist/gallery')))
const CALM = { name: 'prefers-reduced-motion', value: 'reduce' }
let browser: Browser
let page: Page

beforeAll(async () => {
  // Port 0 lets the system choose a free one, which address() can tell only once the server
  // listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  browser = await launchBrowser()
  page = patient(await browser.newPage())
  await page.emulateMediaFeatures([CALM])
  await page.goto(`http://127.0.0.1:${port}/gallery/index.html`)
  // The script lives as long as the document does. After a reload findProblems would find no axe.
  await page.addScriptTag({ path: axe })
})
afterAll(async () => {
  await browser.close()
  server.close()
})

/** Turns to a page of the gallery. */
async function open(name: string, viewport: Partial<Viewport> = {}) {
  // Sets the whole viewport each time, so a size or touch setting of the test before doesn't
  // linger. A change of hasTouch or isMobile makes Puppeteer reload the page, which loses axe; the
  // tests that call findProblems therefore stand before the one with touch.
  await page.setViewport({ width: 1280, height: 800, ...viewport })
  await page.evaluate((hash) => {
    // A hash that is set to the value it has already changes nothing. Tests that need a page in
    // its first state go to another page before.
    location.hash = hash
  }, name)
  await page.waitForSelector(`nav [aria-current=page]::-p-text(${name})`)
  await page.waitForSelector('h1, h2') // of a screen that is loaded on demand
}

/** Where an element stands; it may still have to appear, and to stop moving. */
const boxOf = (selector: string) =>
  expect.poll(() =>
    page.evaluate((wanted) => {
      // While the element is missing, all four values are undefined, so the poll doesn't match and
      // tries again. The values are copied into a plain object to get them out of the page.
      const { left, right, bottom, width } =
        document.querySelector(wanted)?.getBoundingClientRect() ?? {}
      return { left, right, bottom, width }
    }, selector),
  )

/** The checker with a part that its types leave out. */
type Axe = typeof import('axe-core') & {
  commons: {
    text: { accessibleText(element: Element): string }
    color: {
      Color: new () => { parseString(text: string): object }
      getContrast(background: object, foreground: object): number
    }
  }
}

/** What is known by its outline, which the checker of colours doesn't look at. */
const OUTLINED =
  '.field-frame, [data-slot=checkbox], [data-slot=radio], [data-slot=choice-card], [data-slot=toggle][data-pressed]'

/** What says by its name for which row it is: somebody may hear that alone. */
const IN_ROWS = ':is(li, tr) :is(button, a, [role=switch], [role=checkbox])'

/** What keeps somebody from using the page as it is now, in either theme. */
const findProblems = () =>
  page.evaluate(
    async ([outlined, inRows]) => {
      const { axe } = globalThis as unknown as { axe: Axe }
      const found = []
      // Dark comes last and stays on, so the checks after this loop, and the tests that follow,
      // see the dark theme.
      for (const theme of ['light', 'dark']) {
        document.documentElement.classList.toggle('dark', theme === 'dark')
        // The rule "region" wants all content to lie within landmarks; it is the one rule that is
        // switched off here.
        const { violations } = await axe.run({ rules: { region: { enabled: false } } })
        for (const { id, nodes } of violations) {
          found.push(...nodes.map((node) => [theme, id, node.html, node.failureSummary]))
        }
        const { Color, getContrast } = axe.commons.color
        const colorOf = (element: Element, property: string) =>
          new Color().parseString(getComputedStyle(element).getPropertyValue(property))
        for (const element of document.querySelectorAll(outlined)) {
          const page = colorOf(document.body, 'background-color')
          const contrast = getContrast(page, colorOf(element, 'border-top-color'))
          // WCAG asks for a contrast of at least 3 to 1 for the outline of a control. Exactly 3
          // passes.
          if (contrast < 3) found.push([theme, 'outline', element.outerHTML, contrast])
        }
      }
      const filled = [...document.querySelectorAll('button.bg-primary:not([role])')]
      const primaryOf = (element: Element) =>
        getComputedStyle(element).getPropertyValue('--primary')
      // A button that is loading may keep its colour, although it can't be pressed.
      const dead = filled.filter((button) =>
        button.matches(':is(:disabled, [aria-disabled=true]):not([data-loading])'),
      )
      for (const button of dead) {
        // Custom properties are inherited. The same value as on the body means that nothing has
        // replaced the primary colour for this disabled button, so it looks as if it could be
        // pressed.
        if (primaryOf(button) === primaryOf(document.body)) {
          found.push(['magenta, but disabled', button.outerHTML])
        }
      }
      // Pages without scenes show parts of screens side by side.
      const isScreen = document.querySelector('[data-slot=scenes]') !== null
      // Counts a button if it is what lies at its own middle. One beneath a dialog or outside the
      // window drops out: elementFromPoint gives the other element or null, and contains(null) is
      // false.
      const live = filled.filter((button) => {
        const { x, y, width, height } = button.getBoundingClientRect()
        return button.contains(document.elementFromPoint(x + width / 2, y + height / 2))
      })
      if (isScreen && live.length > 1) {
        found.push(['more than one magenta button', ...live.map(({ textContent }) => textContent)])
      }
      // Builds the tree that accessibleText reads. The teardown below has to follow, since a
      // second setup without it throws.
      axe.setup(document.body)
      const actions = new Map<string, { names: Set<string>; titles: Set<unknown> }>()
      for (const control of document.querySelectorAll(inRows)) {
        const name = axe.commons.text.accessibleText(control)
        // Groups the controls by what comes before ": ". "Delete: a.mp4" and "Delete: b.mp4" are
        // both "Delete", with two names, which is fine; a bare "Delete" in both rows leaves one
        // name for two rows.
        const action = name.split(': ')[0] ?? ''
        const { names, titles } = actions.get(action) ?? { names: new Set(), titles: new Set() }
        const row = control.closest('li, tr') ?? control
        // The first text in a row stands for its title. Rows with the same title count as one, as
        // no name could tell them apart by it.
        titles.add(document.createTreeWalker(row, NodeFilter.SHOW_TEXT).nextNode()?.nodeValue)
        actions.set(action, { names: names.add(name), titles })
      }
      axe.teardown()
      for (const [action, { names, titles }] of actions) {
        // One name for several titles is the problem. An action without a name is passed over
        // here.
        if (action && isScreen && names.size === 1 && titles.size > 1) {
          found.push(['the same in each row', ...names])
        }
      }
      return found
    },
    [OUTLINED, IN_ROWS] as const,
  )

test('everyone can use every page, in both themes', async () => {
  await open('controls')
  const links = await page.$$eval('nav[aria-label=Gallery] a', (all) =>
    all.map((a) => a.textContent),
  )
  // Guards against a list that is empty or too short, with which the loop below would prove
  // little.
  expect(links.length).toBeGreaterThan(10)
  for (const name of links) {
    await open(name ?? '')
    // The name is compared along with the problems so that a failure tells which page it belongs
    // to.
    expect([name, await findProblems()]).toEqual([name, []])
  }
})

// Each row holds a page, a selector that must match once a scene is shown, and the titles of the
// scenes to check. /./ takes every scene that has a title, while a pattern without $ at its end
// takes titles that merely begin so.
test.each([
  ['start', 'h1', /./],
  ['notifications', 'h1', /^(A few notifications|Not loaded|Several pages)$/],
  ['drive', 'h1', /./],
  ['profiles', 'h1', /^(Only tried out|No browser|Signing in again|All fails)$/],
  ['referrals', 'h1', /^(Nobody yet|Lists not loaded|A thousand rows|Not approved)$/],
  ['affiliate', 'h1', /^(No products|Not loaded|A thousand products)$/],
  ['downloader', '#tiktok-downloads', /^(Found|Selected|Downloading|Downloaded)$/],
  ['video', '.react-flow__node', /^(Unusable clips|Too short|Sound mix|Preparing|Some failed)$/],
  ['tiktokworkflow', '.react-flow__node', /^(No account|Only tried out|Afternoon)$/],
  ['voiceworkflow', '.react-flow__node', /^(Filled in|Being made|Many voices|Real voices)$/],
  ['titleworkflow', '.react-flow__node', /^(Stopped|Begins too late|Missing video)$/],
  ['sceneworkflow', '.react-flow__node', /^(Exporting|Partly failed|Missing video|30 videos)$/],
  [
    'sceneeditor',
    '[data-slot=scene-track]',
    /^(A part on its own|Cropping|Speed|Soft changes, to download|Busy|File gone)$/,
  ],
  [
    'titleeditor',
    '[data-slot=title-stage]',
    /^(Torn paper|An image|Begins too late|Subtitles|A subtitle|File gone|Saved designs|A design to save)$/,
  ],
  ['editormedia', 'section', /^(List|Nothing found|Gone|Empty)$/],
  [
    'videoeditor',
    '[data-slot=timeline-lane]',
    /^(A clip|A text|A shape|No clip|With|Templates|Tool search|New chat|Assistant|Hidden, locked and muted|A file is gone)/,
  ],
  ['videogenerator', 'h1', /^(Preparing|Complete|Some failed)$/],
  ['scenedetector', 'h1', /^(List of clips|Partly failed|Missing video)$/],
  ['autothumbnail', 'h1', /^(List of videos|Fixed template|Missing video|Stopped)$/],
  ['voicegenerator', 'h1', /^(Being made|Many voices)$/],
  ['tiktokuploader', 'h1', /^(No account|Dealing out|Afternoon)$/],
  ['voicebatch', 'textarea', /^(Short of credits|Being made|Some went wrong)/],
])('everyone can use the scenes of the page "%s"', async (name, content, wanted) => {
  await open(name, { width: 960, height: 700 })
  const scenes = await page.$$('[data-slot=scenes] button')
  // Without this a page that has lost its scenes would pass, as the loop would have nothing to do.
  expect(scenes.length).toBeGreaterThan(0)
  for (const scene of scenes) {
    const title = await scene.evaluate(({ textContent }) => textContent ?? '')
    if (!wanted.test(title)) continue
    await scene.evaluate((button) => (button as HTMLElement).click()) // a dialog may lie over it
    await page.waitForSelector(content)
    expect([title, await findProblems()]).toEqual([title, []])
  }
})

test.each([
  ['tiktokworkflow', 'Afternoon'],
  ['video', 'Estimate failed'],
])('in a small window no signpost of "%s" covers the hint', async (name, title) => {
  await open(name, { width: 960, height: 700 })
  await page.locator(`[data-slot=scenes] button::-p-text(${title})`).click()
  // Buttons within the hint itself don't count as signposts.
  const signposts = '.react-flow__panel.top button:not([role=note] *)'
  // Has to come before the measuring: without buttons, Math.min() is Infinity and nothing would
  // ever seem covered.
  await page.waitForSelector(signposts)
  const isCovered = () =>
    page.$$eval(signposts, (buttons) => {
      const hint = document.querySelector('.react-flow__panel [role=note]')?.getBoundingClientRect()
      const lefts = buttons.map((button) => button.getBoundingClientRect().left)
      // The hint starts at the left, so it covers a signpost when its right edge goes beyond the
      // leftmost button. A missing hint counts as 0 and covers nothing.
      return (hint?.right ?? 0) > Math.min(...lefts)
    })
  await expect.poll(isCovered).toBe(false)
})

/** The steps that are in view in their whole width. */
const seen = () =>
  page.$$eval('.react-flow__node', (steps) => {
    const canvas = document.querySelector('.react-flow')?.getBoundingClientRect() as DOMRect
    const isSeen = (step: Element) => {
      const { left, right, top } = step.getBoundingClientRect()
      // The sides must lie within the canvas, but of the height it is enough that the step begins
      // above the lower edge. A tall step that is cut off below still counts.
      return left >= canvas.left && right <= canvas.right && top < canvas.bottom
    }
    return steps.filter(isSeen).map((step) => step.getAttribute('data-id'))
  })

test.each([
  ['voiceworkflow', 'Filled in', ['voice', 'text', 'generate'], 'generate'],
  ['sceneworkflow', 'To play with', ['videos', 'edit', 'export'], 'export'],
  ['video', 'To play with', ['combine', 'output', 'results'], 'output'],
  ['titleworkflow', 'To play with', ['videos', 'edit', 'export'], 'export'],
  ['tiktokworkflow', 'Dealing out', ['videos', 'settings', 'post'], 'post'],
])(
  'the smallest laptop shows steps of "%s" side by side, with the button that goes on',
  async (name, title, steps, last) => {
    await open(name, { width: 1280, height: 632 })
    await page.locator(`[data-slot=scenes] button::-p-text(${title})`).click()
    // Hides the bars that belong to the gallery and not to the app, so that the workflow has the
    // whole 1280 × 632 px.
    const bars = await page.addStyleTag({
      content: 'nav[aria-label=Gallery], [data-slot=scenes] { display: none }',
    })
    // Calls click() in the page, because a button that isn't displayed has no place where a mouse
    // could press it.
    const switchLanguage = () =>
      page.$eval('nav[aria-label=Gallery] > button', (button) => button.click())
    // The page is shared, so the bars must come back even if an expectation fails; the next test
    // needs the buttons of the scenes.
    onTestFinished(() => bars.evaluate((style) => (style as Element).remove()))

    const showsButton = () =>
      page.$eval(`[data-id=${last}] button.bg-primary`, (button) => {
        const canvas = document.querySelector('.react-flow')?.getBoundingClientRect()
        // Without a canvas the limit is 0, so the answer is false and not a pass by accident.
        return button.getBoundingClientRect().bottom <= (canvas?.bottom ?? 0)
      })
    // Two rounds check the steps in both languages, and the second switch restores the first
    // language, whose texts later tests look for. The variable itself isn't read.
    for (const _language of ['vi', 'en']) {
      await expect.poll(seen).toEqual(steps)
      await expect.poll(showsButton).toBe(true)
      await switchLanguage()
    }
  },
)

test('a larger window shows the steps that had no room, until the user moves the canvas', async () => {
  await open('titleworkflow', { width: 1366, height: 860 })
  await page.locator('[data-slot=scenes] button::-p-text(Finished)').click()
  // The size goes up and down again to show that the choice of steps follows the window in both
  // directions while nobody has touched the canvas.
  await expect.poll(seen).toEqual(['edit', 'export', 'results'])
  await page.setViewport({ width: 1920, height: 1160 })
  await expect.poll(seen).toEqual(['videos', 'edit', 'export', 'results', 'next'])
  await page.setViewport({ width: 1366, height: 860 })
  await expect.poll(seen).toEqual(['edit', 'export', 'results'])

  // Keyboard focus brings the step "next" into view, and that counts as moving the canvas. From
  // here on a new window size must not take the step away again, so the test asks for this one
  // step and not for the exact list.
  await page.focus('.react-flow__node[data-id=next] button')
  await page.keyboard.press('Tab')
  await expect.poll(seen).toContain('next')
  await page.setViewport({ width: 1366, height: 700 })
  await expect.poll(seen).toContain('next')
})

test('a title is written on its video, and its design changes once a drag has ended', async () => {
  await open('brand') // with the first scene, whichever was shown before
  await open('titleeditor', { width: 1366, height: 690 })
  await page.locator('[data-layer=title]').click()
  // Typed keys go to whatever has the focus, so the text field on the stage must have it before
  // the typing starts.
  await page.waitForSelector('[data-slot=title-stage] textarea:focus')
  await page.keyboard.type('Giá sốc')
  await page.keyboard.press('Escape')
  const field = await page.waitForSelector('#title-text-title')
  expect(await field?.evaluate((input) => (input as HTMLTextAreaElement).value)).toBe('Giá sốc')

  // Reads the number from the text of the panel: "Chiều rộng63%" gives 63. If the text isn't
  // there, the result is NaN, which isn't less than anything.
  const width = () =>
    page.$eval('[role=dialog] [role=tabpanel]', ({ textContent }) =>
      Number(/Chiều rộng(\d+)%/.exec(textContent)?.[1]),
    )
  const before = await width()
  const grip = await page.waitForSelector('[data-grip=right]')
  // The middle of the grip, where the mouse takes hold of it.
  const { x = 0, y = 0 } = (await grip?.clickablePoint()) ?? {}
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x - 40, y)
  // The left edge of the grip is 6 px from its middle, where the mouse holds it. After a move of
  // 40 px to the left it should therefore be at x - 46, give or take half a pixel.
  await boxOf('[data-grip=right]').toMatchObject({ left: expect.closeTo(x - 40 - 6, 0) })
  // The grip has moved already, but the design still has its old width until the button is let go.
  expect(await width()).toBe(before)
  await page.mouse.up()
  await expect.poll(width).toBeLessThan(before)
  // One step back undoes the whole drag, not a part of its way.
  await page.locator('[aria-label="Hoàn tác"]').click()
  await expect.poll(width).toBe(before)
})

test('a text in time is split where the video stands, and one step back joins it', async () => {
  await open('brand')
  await open('titleeditor', { width: 1366, height: 690 })
  const scene = await page.waitForSelector('[data-slot=scenes] button::-p-text(A subtitle)')
  await scene?.evaluate((button) => (button as HTMLElement).click()) // a dialog lies over it
  await page.locator('[data-slot=text-lane] [data-clip=text-1]').click() // from 1 to 4 s
  const split = await page.waitForSelector('[role=dialog] button::-p-text(Tách đoạn)')
  const isDisabled = () => split?.evaluate((button) => (button as HTMLButtonElement).disabled)
  // The texts of all clips in the lane that holds text-1, in their order.
  const texts = () =>
    page.$$eval('[data-slot=text-lane]:has([data-clip=text-1]) > div', (clips) =>
      clips.map(({ textContent }) => textContent),
    )
  const timeline = await page.waitForSelector('[data-slot=timeline-viewport] > div')
  const { x = 0, y = 0, width = 0 } = (await timeline?.boundingBox()) ?? {}
  // The timeline is 12 s wide, so second 2.5 lies at 2.5/12 of its width. The click lands 5 px
  // below its upper edge.
  const showSecond = (sec: number) => page.mouse.click(x + (width * sec) / 12, y + 5)

  // 1.2 s is within the text, but a mere 0.2 s after its start, too little for a part of its own.
  await showSecond(1.2)
  await expect.poll(isDisabled).toBe(true)
  // The middle between 1 and 4 s, where both parts are long enough.
  await showSecond(2.5)
  await expect.poll(isDisabled).toBe(false)
  const before = await texts()
  await split?.click()
  // The first text becomes two, parted between its words; the others follow unchanged.
  await expect.poll(texts).toEqual(['Chỉ', '199k', ...before.slice(1)])
  await page.locator('[aria-label="Hoàn tác"]').click()
  await expect.poll(texts).toEqual(before)
})

test('a drawing becomes an image of a title, as large as it may have to be', async () => {
  await open('brand')
  await open('titleeditor', { width: 1366, height: 690 })
  await page.evaluate(() => {
    Object.assign(Reflect.get(globalThis, 'api').dialog, { open: async () => '/icon.svg' })
  })
  await page.locator('[role=dialog] button::-p-text(Thêm ảnh)').click()
  const image = await page.waitForSelector('[data-slot=stage-layer] img')
  const size = await image?.evaluate(async (element) => {
    const { src, naturalWidth } = element as HTMLImageElement
    // "data:image/png" has 14 characters, so this much tells the type and leaves out the long
    // data.
    return [src.slice(0, 14), naturalWidth]
  })
  expect(size).toEqual(['data:image/png', 1600])
})

// A row names the element to press and, if its mark appears elsewhere, the one to look at. Without
// the fourth entry both are the same, by the default of the last parameter.
test.each([
  ['a tab', 'content', '[data-slot=tabs-tab]:not([data-active])'],
  ['a panel', 'videoeditor', 'nav button[aria-current=false]'],
  [
    'the zoom',
    'videoeditor',
    'button:has(.lucide-zoom-in)',
    ':has(> button .lucide-zoom-in) > div',
  ],
])('with high contrast, a press on %s is still seen', async (_, name, pressed, seen = pressed) => {
  const session = await page.createCDPSession() // the page's own method doesn't know the feature
  // Forced colours would otherwise stay on for the tests that follow on the same page.
  onTestFinished(async () => {
    await session.detach()
    await page.emulateMediaFeatures([CALM])
  })
  // The list replaces the one set before, so the reduced motion has to be named again. Without it
  // a picture taken in the middle of an animation could differ for that reason alone.
  const features = [CALM, { name: 'forced-colors', value: 'active' }]
  await session.send('Emulation.setEmulatedMedia', { features })
  await open(name)
  const element = await page.waitForSelector(seen)
  // A picture as a base64 string: any change that can be seen makes the two strings differ.
  const look = () => element?.screenshot({ encoding: 'base64' })
  const before = await look()
  // Without mouse and keyboard, whose own marks would be seen too.
  await page.$eval(pressed, (button) => (button as HTMLElement).click())
  await expect.poll(look).not.toBe(before)
})

test('everyone can use the dialog that offers an update', async () => {
  for (const state of ['Many notes', 'Installing', 'Download failed']) {
    await open('brand') // nothing else closes a dialog that installs
    await open('update')
    await page.locator(`main button::-p-text(${state})`).click()
    // Waits until the dialog has left its starting look, so that its colours aren't measured while
    // it is still fading in.
    await page.waitForSelector('[role=alertdialog][data-open]:not([data-starting-style])')
    expect([state, await findProblems()]).toEqual([state, []])
  }
})

test('at 799 px the sidebar is a sheet, at 800 px a column', async () => {
  await open('frame', { width: 799 })
  const sidebar = '[data-slot=sidebar]'
  const toggle = async () => {
    await page.keyboard.down('Control')
    await page.keyboard.press('b')
    await page.keyboard.up('Control')
  }
  // In a narrow window the closed sidebar isn't merely out of sight but absent from the document.
  expect(await page.$(sidebar)).toBeNull()
  await toggle()
  await boxOf(sidebar).toMatchObject({ left: 0, width: 288 })
  await toggle()
  await page.waitForSelector(sidebar, { hidden: true })
  // Opening and closing the sheet must leave no trace in the cookie, which is meant for the
  // column.
  expect(await page.evaluate(() => document.cookie)).toBe('')

  await toggle()
  // Crosses the limit with the sheet open: it turns into the column, and on the way back to 799 px
  // it must not still lie over the page.
  await page.setViewport({ width: 800, height: 800 })
  await boxOf('[data-slot=sidebar-container]').toMatchObject({ left: 0, width: 208 })
  await page.setViewport({ width: 799, height: 800 })
  await page.waitForSelector(sidebar, { hidden: true })

  await page.setViewport({ width: 800, height: 800 })
  await boxOf('[data-slot=sidebar-container]').toMatchObject({ left: 0 })
  await toggle()
  // The closed column stays in the document but has moved out to the left, so its right edge is at
  // 0.
  await boxOf('[data-slot=sidebar-container]').toMatchObject({ right: 0 })
  expect(await page.evaluate(() => document.cookie)).toBe('sidebar_state=false')
})

test('a dialog is a card, and on a narrow window a sheet at its lower edge', async () => {
  await open('overlays')
  const popup = '[data-slot=dialog-popup]'
  // Opened by key from the focused trigger, so that the end of the test can ask whether the focus
  // has come back there.
  await page.focus('[data-slot=dialog-trigger]')
  await page.keyboard.press('Enter')
  await page.waitForSelector(popup)
  // In the middle of the window: (1280 - 512) / 2 = 384.
  await boxOf(popup).toMatchObject({ left: 384, width: 512 })

  await page.setViewport({ width: 639, height: 800 })
  await boxOf(popup).toMatchObject({ left: 0, width: 639, bottom: 800 })

  await page.keyboard.press('Escape')
  await page.waitForSelector(popup, { hidden: true })
  const focused = await page.evaluate(() => document.activeElement?.getAttribute('data-slot'))
  expect(focused).toBe('dialog-trigger')
})

test('a long name leaves room for the button beside it', async () => {
  await open('media')
  await page.locator('main [data-slot=dialog-trigger]').click()
  const popup = '[data-slot=dialog-popup]'
  await page.waitForSelector(`${popup} li button`)
  const rights = await page.$$eval(`${popup}, ${popup} li button:last-child`, (all) =>
    all.map((element) => element.getBoundingClientRect().right),
  )
  // The elements come in document order, so the popup is first, before the buttons inside it. Its
  // right edge must be the greatest, which means that no button sticks out.
  expect(Math.max(...rights)).toBe(rights[0])
  await page.keyboard.press('Escape')
  await page.waitForSelector(popup, { hidden: true })
})

test('wherever a part of a file name is left out, there are dots', async () => {
  await open('content')
  // Tries each width from 60 to 359 px, since dots may be missing at a single one of them.
  const widths = Array.from({ length: 300 }, (_, index) => 60 + index)
  const dotted = await page.$eval(
    'li > [title*="cảnh quay"]',
    (name, widths) => {
      const row = name.parentElement as HTMLElement
      const boxes = () => [name, ...name.children].map((part) => part.getBoundingClientRect())
      // With plenty of room the name is drawn in full, and the parts measured here are what the
      // narrow ones are compared with.
      row.style.width = '1000px'
      const [start, ...whole] = boxes()
      const needed = (whole.at(-1)?.right ?? 0) - (start?.left ?? 0)
      return widths.map((width) => {
        row.style.width = `${width}px`
        const [line, ...parts] = boxes()
        // The line is as wide as the full name needs, so nothing is left out and no dots are
        // expected.
        if (!line || line.width >= needed) return 'whole'
        // A part shows dots if it is on the visible line, narrower than its full text, and wide
        // enough for the dots to be drawn. A part that has wrapped to another line fails the first
        // condition, as its lower edge differs.
        const hasDots = (part: DOMRect, index: number) =>
          Math.abs(part.bottom - line.bottom) < 1 &&
          part.width > 11 &&
          part.width < (whole[index]?.width ?? 0)
        return parts.some(hasDots) ? 'dots' : `nothing at ${width}`
      })
    },
    widths,
  )
  // A Set keeps the order in which values first appear: the narrow widths give "dots", the wide
  // ones "whole". One bad width would add an entry that names it.
  expect([...new Set(dotted)]).toEqual(['dots', 'whole'])
})

test('a message over a dialog can be pressed, and the dialog stays', async () => {
  await open('overlays', { width: 960, height: 600 })
  await page.click('[data-slot=dialog-trigger]')
  await page.locator('[data-slot=dialog-panel] button::-p-text(Sao chép)').click()
  // The message lies outside the dialog, where a press might be taken as a wish to close it.
  await page.locator('[data-sonner-toast] button::-p-text(Mở thư mục)').click()
  await page.waitForSelector('[data-sonner-toast]::-p-text(Đang chạy)')
  expect(await page.$('[data-slot=dialog-popup][data-open]')).not.toBeNull()
  await page.keyboard.press('Escape')
  await page.waitForSelector('[data-slot=dialog-popup]', { hidden: true })
})

test('voices are chosen by key and by their label, and added in the order of the list', async () => {
  await open('voice')
  await page.locator('main button::-p-text(Giọng đọc AI)').click()
  await page.waitForSelector('[data-slot=dialog-footer] button')
  // Chooses the third voice by its label and then the first by key, so that the order of choosing
  // differs from that of the list.
  await page.click('[data-slot=dialog-popup] li:nth-child(3) label span')
  await page.focus('[data-slot=dialog-popup] li:first-child [role=checkbox]')
  await page.keyboard.press('Space')
  expect(await findProblems()).toEqual([])
  await page.locator('[data-slot=dialog-footer] button::-p-text(Thêm 2 giọng)').click()
  await page.waitForSelector('[data-slot=dialog-popup]', { hidden: true })
  const added = await page.$eval('output', (output) => output.textContent)
  // The first voice comes first, although it was chosen last.
  expect(added).toBe('/voices/voice_1.wav /voices/voice_3.wav')
})

test('a confirmation has room for three long buttons', async () => {
  await open('overlays')
  await page.locator('main button::-p-text(Xoá khỏi danh sách)').click()
  await page.waitForSelector('[data-slot=alert-dialog-footer]')
  // Compares the sides of each button with the footer. The three values expected below also make
  // sure that there are three buttons.
  const isInside = await page.$$eval('[data-slot=alert-dialog-footer] button', (buttons) =>
    buttons.map((button) => {
      const footer = button.parentElement?.getBoundingClientRect() as DOMRect
      const { left, right } = button.getBoundingClientRect()
      return left >= footer.left && right <= footer.right
    }),
  )
  expect(isInside).toEqual([true, true, true])
  await page.keyboard.press('Escape')
  await page.waitForSelector('[data-slot=alert-dialog-popup]', { hidden: true })
})

test.each([
  [1200, 4],
  [1000, 3],
  [840, 2],
])(
  'in a window %i wide the first crumbs make way, so that %i can be read',
  async (width, count) => {
    await open('frame', { width, height: 600 })
    await page.locator('button::-p-text(No name)').click()
    await page.waitForSelector('[data-slot=breadcrumbs] li:nth-child(4)')
    // A crumb that has made way is still in the list but has a width of 0, so what remains are
    // those that can be read.
    const widths = await page.$$eval('[data-slot=breadcrumbs] li', (crumbs) =>
      crumbs.map(({ clientWidth }) => clientWidth).filter((width) => width > 0),
    )
    expect(widths).toHaveLength(count)
    // The last crumb, which says where the user is, must keep room for more than a few letters.
    expect(widths.at(-1)).toBeGreaterThan(120)
  },
)

test('the preview of a mix plays both sounds as loud as they are set, until it is stopped', async () => {
  const tones = [440, 2000] // of the clips, and of the voice-overs
  await open('video')
  await page.locator('[data-slot=scenes] button::-p-text(Sound mix)').click()
  // Gives back a handle to an object that stays in the page. It is empty now and gets its analyser
  // when the preview connects to the speakers, so the patch must be in place before the preview
  // starts.
  const speakers = await page.evaluateHandle(() => {
    const heard: { analyser?: AnalyserNode } = {}
    const connect = AudioNode.prototype.connect as (to: AudioNode) => AudioNode
    AudioNode.prototype.connect = function (this: AudioNode, to: AudioNode) {
      // Connections between nodes go on as usual; just the last one, to the speakers, is listened
      // to.
      if (to !== this.context.destination) return connect.call(this, to)
      // Without smoothing the levels are those of the moment, so a tone that was turned off is
      // gone at once.
      heard.analyser = new AnalyserNode(this.context, { smoothingTimeConstant: 0 })
      // Leads the sound through the analyser to the speakers. It uses the original connect, since
      // the patched one would put another analyser before the speakers, and so on without end. The
      // result is "to", as callers expect who chain their calls.
      return connect.call(connect.call(this, heard.analyser), to)
    } as typeof AudioNode.prototype.connect
    return heard
  })
  const audible = () =>
    speakers.evaluate(({ analyser }, hertz) => {
      // Nothing has been connected yet. Null matches no expectation, so the poll asks again.
      if (!analyser) return null
      const levels = new Uint8Array(analyser.frequencyBinCount)
      analyser.getByteFrequencyData(levels)
      // The width of one level in hertz. With 48,000 samples a second and the default fftSize of
      // 2048 it is about 23.4 Hz, so 440 Hz is found at index 19 and 2000 Hz at 85.
      const binHz = analyser.context.sampleRate / analyser.fftSize
      // Levels go from 0 to 255; above 100 the tone counts as heard.
      return hertz.map((hz) => (levels[Math.round(hz / binHz)] ?? 0) > 100)
    }, tones)
  const press = async (selector: string, key: 'Enter' | 'Home' | 'End') => {
    // By focus and key, which works the same for buttons and for sliders: Home and End take a
    // slider to its least and greatest value.
    await (await page.waitForSelector(selector))?.focus()
    await page.keyboard.press(key)
  }

  await press('button::-p-text(Nghe thử)', 'Enter')
  await expect.poll(audible).toEqual([true, true])
  await press('#workflow-voice-volume input', 'Home')
  await expect.poll(audible).toEqual([true, false])
  // Turns the voice-overs up again before the clips are silenced, so that the last check can tell
  // the two sliders apart.
  await press('#workflow-voice-volume input', 'End')
  await press('#workflow-source-volume input', 'Home')
  await expect.poll(audible).toEqual([false, true])
  await press('button::-p-text(Dừng)', 'Enter')
  await page.waitForSelector('button::-p-text(Nghe thử)')
  // Stopping must also close the audio context, not just silence it.
  await expect
    .poll(() => speakers.evaluate((heard) => heard.analyser?.context.state))
    .toBe('closed')
})

test('a finger finds 44 px, however small a control is drawn', async () => {
  await open('controls', { hasTouch: true, isMobile: true })
  const missed = await page.$$eval(
    'main button:not([role])',
    (buttons) =>
      buttons.filter((button) => {
        // elementFromPoint sees nothing outside the window, so each button is brought to its
        // middle first.
        button.scrollIntoView({ block: 'center' })
        const { left, top, width, height } = button.getBoundingClientRect()
        // Half of 44 px is 22, so a point 21 px above the middle lies just inside the area a
        // finger should find. A button that is drawn 24 px high reaches 12 px up and needs an area
        // beyond its own outline.
        const above = document.elementFromPoint(left + width / 2, top + height / 2 - 21)
        return !button.matches(':disabled') && !button.contains(above)
      }).length,
  )
  expect(missed).toBe(0)
})

test('a stepper at its limit still steps back, by mouse', async () => {
  await open('controls')
  const values = () =>
    page.$$eval('[data-slot=number-field-input]', (fields) =>
      fields.map((field) => (field as HTMLInputElement).value),
    )
  expect((await values())[1]).toBe('12,5')
  // The second button belongs to the second field, whose value is read with [1].
  const [, decrement] = await page.$$('[data-slot=number-field-decrement]')
  await decrement?.click()
  expect((await values())[1]).toBe('12')
})

test('a long select scrolls inside the window, and the option reached by key is in sight', async () => {
  await open('overlays')
  await page.mouse.move(0, 0) // over the list it would choose, too
  await page.focus('[data-slot=select-trigger][aria-label="Chọn video"]')
  await page.keyboard.press('Enter')
  // The window is 800 px high, so the list must end 10 px above its lower edge however many
  // options it has.
  await boxOf('[data-slot=select-popup]').toMatchObject({ bottom: 790 })
  for (let step = 0; step < 15; step++) await page.keyboard.press('ArrowDown')
  await page.waitForSelector('[data-highlighted]::-p-text(Cảnh 45)')
  // The strip with the arrow lies over the end of the list. An option beneath it would be
  // highlighted but hidden, so its lower edge is compared with the upper edge of the strip.
  const isInSight = await page.$eval('[data-slot=select-item][data-highlighted]', (option) => {
    const strip = document.querySelector('[data-slot=select-scroll-down-arrow]') as Element
    return option.getBoundingClientRect().bottom <= strip.getBoundingClientRect().top
  })
  expect(isInSight).toBe(true)
  await page.keyboard.press('Escape')
  await page.waitForSelector('[data-slot=select-popup]', { hidden: true })
})

test('a scroll area that only has a greatest height scrolls', async () => {
  await open('overlays')
  const scrolled = await page.$eval('.max-h-44 > [data-slot=scroll-area-viewport]', (viewport) => {
    // An element that can't scroll keeps scrollTop at 0 whatever is assigned, so reading it back
    // tells whether it has moved.
    viewport.scrollTop = 50
    return viewport.scrollTop
  })
  expect(scrolled).toBe(50)
})

test('a clip shows its own picture, in its own shape', async () => {
  await open('media')
  const picture = await page.waitForSelector('main li img')
  const shape = await picture?.evaluate(async (image) => {
    // Until the picture is loaded its natural size is 0 × 0, so it is decoded before it is
    // measured.
    await image.decode()
    return [image.naturalWidth, image.naturalHeight]
  })
  // Upright, 9 to 16, as the clip itself.
  expect(shape).toEqual([144, 256])
})

test('file names are drawn with all their spaces', async () => {
  await open('media')
  await page.waitForSelector('main li [title]')
  // Compares what is drawn with the title, which holds the exact name. Line breaks are removed,
  // because innerText adds them where parts of a name are blocks. Two spaces drawn as one would
  // make a difference here.
  const changed = await page.$$eval('main li span[title]', (names) =>
    names
      // biome-ignore lint/performance/useDomNodeTextContent: that has spaces which are not drawn
      .map(({ innerText, title }) => [innerText.replaceAll('\n', ''), title])
      .filter(([drawn, title]) => drawn !== title),
  )
  expect(changed).toEqual([])
})

test('a code comes through a Vietnamese input method, and can be mended in its middle', async () => {
  await open('settings')
  await page.locator('[data-slot=dialog-trigger]').click()
  const field = await page.waitForSelector('[data-slot=dialog-popup] input:focus')
  const value = () => field?.evaluate((input) => input.value)

  const session = await page.createCDPSession()
  // Plays an input method at work: the text in composition grows letter by letter, with the caret
  // at its end. The field must not reshape it before it is finished.
  for (const text of ['k', 'kh', 'khb']) {
    const [selectionStart, selectionEnd] = [text.length, text.length]
    await session.send('Input.imeSetComposition', { text, selectionStart, selectionEnd })
  }
  // Ends the composition and hands over the text, which the field then writes in capitals; the
  // hyphen is added by the field too.
  await session.send('Input.insertText', { text: 'khb' })
  await page.keyboard.type('123')
  expect(await value()).toBe('KHB-123')

  // From the end of "KHB-123", five steps to the left put the caret after "KH". Backspace takes
  // the H and x takes its place, which works only if the caret doesn't jump to the end when the
  // field formats the code again.
  for (let step = 0; step < 5; step++) await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('x')
  expect(await value()).toBe('KXB-123')
  // The dialog leaves Escape to the input method until a timer has run, and a busy browser answers
  // all these keys before it.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)))
  await page.keyboard.press('Escape')
  await page.waitForSelector('[data-slot=dialog-popup]', { hidden: true })
})
