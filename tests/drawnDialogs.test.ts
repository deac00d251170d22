/*
 * Drives the open and save dialogs that the page draws itself, by mouse and keyboard, and compares
 * their answers with paths on disk. The tests share one application and the files made before
 * them. A dialog's promise is kept unawaited while the test operates the dialog, and awaited once
 * it should have been answered. One test covers the page directly instead, to see that clicks and
 * keys no longer reach it.
 */
import { mkdir, symlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ElementHandle } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startApplication } from './support/application'

/** Without a display, the page itself draws the dialogs. */
let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication({ ownDesktop: true })
  const largeDisk = join(app.folder, 'disk')
  await mkdir(largeDisk)
  // The folder that the tests browse is a link, and the answers are expected to name the link and
  // not the folder behind it.
  await symlink(largeDisk, join(app.folder, 'Cảnh quay'))
  // The capital letters of b.MP4 must pass the filter for mp4, while notes.txt must not.
  for (const name of ['a.mp4', 'b.MP4', 'd.mp4', 'notes.txt']) {
    await writeFile(join(app.folder, 'Cảnh quay', name), '')
  }
})
afterAll(() => app.stop())

async function press(label: string) {
  const button = await app.page.waitForSelector(`::-p-aria([name="${label}"][role="button"])`)
  await (button as ElementHandle<HTMLElement>).click()
}

test('files are chosen among those that fit', async () => {
  const answer = app.page.evaluate(
    (folder) =>
      api.dialog.open({
        title: 'Chọn video',
        multiple: true,
        defaultPath: folder,
        filters: [{ name: 'Video', extensions: ['mp4'] }],
      }),
    app.folder,
  )
  await press('▸ Cảnh quay')
  await press('a.mp4')
  // With Shift held, the second press takes the whole range from a.mp4 to d.mp4, so b.MP4 is
  // chosen without being pressed.
  await app.page.keyboard.down('Shift')
  await press('d.mp4')
  await app.page.keyboard.up('Shift')
  expect(await app.page.$('>>> ::-p-text(notes.txt)')).toBeNull()
  await press('Chọn')
  expect(await answer).toEqual(
    ['a.mp4', 'b.MP4', 'd.mp4'].map((name) => join(app.folder, 'Cảnh quay', name)),
  )
})

test('beneath a dialog of the system, the page takes neither presses nor keys', async () => {
  await app.page.evaluate(() => {
    const field = document.body.appendChild(document.createElement('input'))
    field.id = 'beneath'
    field.style.cssText = 'position: fixed; z-index: 9999; top: 0'
    field.onclick = () => {
      field.value += 'pressed '
    }
  })
  /** The page knows what it was told until now. */
  const hasHeard = () => app.page.evaluate(() => api.ping())
  async function valueOnceUsed() {
    await hasHeard()
    await app.page.click('#beneath')
    // The click before it adds 'pressed ' and puts the focus into the field, so one use of the
    // uncovered field adds 'pressed a'.
    await app.page.keyboard.type('a')
    return app.page.$eval('#beneath', (field) => (field as HTMLInputElement).value)
  }
  expect(await valueOnceUsed()).toBe('pressed a')
  const onPress = vi.fn()
  const uncover = app.window.shownInPage.cover(onPress)
  await hasHeard()
  await app.page.evaluate(() => dispatchEvent(new Event('blur'))) // the dialog takes the keyboard
  // The value is unchanged: neither the click nor the key got through. The click goes to onPress
  // instead, once.
  expect(await valueOnceUsed()).toBe('pressed a')
  await expect.poll(() => onPress.mock.calls.length).toBe(1)
  uncover()
  // The second use is added to the first, hence the two run together.
  expect(await valueOnceUsed()).toBe('pressed apressed a')
})

const save = () =>
  app.page.evaluate(
    (path) => api.dialog.save({ title: 'Lưu video', defaultPath: path }),
    join(app.folder, 'Cảnh quay', 'a.mp4'),
  )

test('a full path is saved to as it is typed, and Enter presses nothing else', async () => {
  const { page, folder } = app
  await page.evaluate(() => {
    // Has the focus when the dialog opens, so an Enter that got through to the page would press it
    // and leave the id behind.
    const opener = document.body.appendChild(document.createElement('button'))
    opener.onclick = () => {
      opener.id = 'pressed'
    }
    opener.focus()
  })
  const answer = save()
  await page.waitForSelector('::-p-aria([name="Thay file cũ"])')
  // A folder that is entered is opened and not saved to.
  await page.keyboard.type(`${folder}\n`)
  await page.waitForSelector('::-p-aria([name="▸ disk"])')
  // This file exists, so Enter leaves the dialog open and the button offers to replace it. The new
  // name after it is accepted at once.
  await page.keyboard.type(join(folder, 'disk', 'b.MP4\n'))
  await page.waitForSelector('::-p-aria([name="Thay file cũ"])')
  await page.keyboard.type(join(folder, 'disk', 'new.mp4\n'))
  expect(await answer).toBe(join(folder, 'disk', 'new.mp4'))
  expect(await page.$('#pressed')).toBeNull()
})

test('saving says when a file would be replaced; Escape cancels', async () => {
  const answer = save()
  await app.page.waitForSelector('::-p-aria([name="Thay file cũ"])')
  // The typed name takes the place of the suggested a.mp4. No such file exists, so the button is
  // back to plain saving.
  await app.page.keyboard.type('c.mp4')
  await press('Lưu')
  expect(await answer).toBe(join(app.folder, 'Cảnh quay', 'c.mp4'))

  // As the page's own dialogs do, from which it may have been opened.
  await app.page.evaluate(() => document.addEventListener('keydown', (key) => key.preventDefault()))
  const cancelled = save()
  await app.page.waitForSelector('>>> dialog')
  await app.page.keyboard.press('Escape')
  expect(await cancelled).toBeNull()
})
