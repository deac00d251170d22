/*
 * Runs through the whole way from designing a title to posting the videos, and checks which files
 * an export replaces while an upload is under way. The page exports the same clips three times
 * with different titles, and the hashes of the folder are compared after each export. The fake
 * site holds the first upload open during the second and third export, so one file is in use while
 * the others still wait.
 */
import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { invoke, startApplication } from './support/application'
import { ffmpeg, x264 } from './support/clips'
import { openExportWorkflow } from './support/exportWorkflow'

let app: Awaited<ReturnType<typeof startApplication>>
let site: Awaited<ReturnType<typeof app.service.tiktok>>
beforeAll(async () => {
  app = await startApplication()
  site = await app.service.tiktok()
})
afterAll(() => app.stop())

/** What tells the files in a folder apart, by their names. */
async function contentsOf(folder: string): Promise<Record<string, string>> {
  const names = (await readdir(folder)).sort()
  // A hash tells whether a file was rewritten under the same name, which the list of names could
  // not show.
  const hashOf = async (name: string) => {
    const file = await readFile(join(folder, name))
    return [name, createHash('sha256').update(file).digest('hex')]
  }
  return Object.fromEntries(await Promise.all(names.map(hashOf)))
}

const COUNT = 3

test('a corrected title is posted in place of the first, unless the user keeps both', async () => {
  const { page } = app
  const { projectDir, drop, press, sees } = await openExportWorkflow(app, 'title-workflow')
  const titles = page.url()
  site.answers.signIn = 'shop_a'
  await page.goto(new URL('/tiktok-profiles', titles).href)
  await page.locator('::-p-aria([name="Add profile"][role="button"])').click()
  await expect.poll(() => invoke(page, 'tiktok:profiles_list')).toHaveLength(1)
  await page.goto(titles)

  const clips = Array.from({ length: COUNT }, (_, index) => join(app.folder, `${index + 1}.mp4`))
  const black = ['-f', 'lavfi', '-i', 'color=s=90x160:d=0.5']
  // One black input is written to all clips in a single run; ffmpeg applies options to the output
  // after them, so the x264 options are repeated for each clip.
  await ffmpeg(...black, ...clips.flatMap((clip) => [...x264, clip]))
  await drop(clips)
  await sees(`Videos (${COUNT})`)
  const folder = join(projectDir, 'title-card')
  /** Writes this title on all videos, and answers what is there when they are exported. */
  async function exportWith(text: string, answer?: 'Replace' | 'Keep both') {
    await press('Design title')
    await page.locator('[role=dialog] textarea').fill(text)
    await press(`Apply text to all ${COUNT} videos`)
    await press('Close')
    await press('Export videos')
    if (answer) await press(answer)
    await sees(`Created ${COUNT}/${COUNT} videos`)
    return contentsOf(folder)
  }
  const first = await exportWith('I')

  // Two promises steer the upload: `isUploaded` resolves when the site is first asked, and
  // `isOver` keeps the answer back until `goOn` is called. Later uploads find `isOver` resolved
  // and pass at once.
  let goOn = () => {}
  const isOver = new Promise<void>((resolve) => {
    goOn = resolve
  })
  const isUploaded = new Promise<void>((resolve) => {
    site.answers.upload = async () => {
      resolve()
      await isOver
      return 'uploaded' as const
    }
  })
  await press('TikTok Posting')
  await press('Start upload')
  // Without this wait the second export could run before any file is in use, and the first video
  // would be replaced too.
  await isUploaded
  await page.locator('::-p-aria([name="Video Titles"][role="link"])').click()

  const corrected = await exportWith('WW', 'Replace')
  // What is just being uploaded stays.
  expect(Object.keys(corrected)).toHaveLength(COUNT + 1)
  expect(corrected['1-title-card.mp4']).toBe(first['1-title-card.mp4'])
  expect(corrected['2-title-card.mp4']).not.toBe(first['2-title-card.mp4'])

  // Sets apart the new version of the first video, which got a name of its own. What is left are
  // the three files that the upload queue knows by name.
  const { '1-title-card (2).mp4': replaced, ...waiting } = corrected
  const both = await exportWith('WWWW', 'Keep both')
  expect(both).toMatchObject(waiting)
  expect(both['1-title-card (2).mp4']).not.toBe(replaced)
  // Four files were there; the second and third video gain a copy each, while the first one's copy
  // is written anew, which makes six.
  expect(Object.keys(both)).toHaveLength(2 * COUNT)

  goOn()
  await expect.poll(() => site.posts()).toHaveLength(COUNT)
  const posted = site.posts().map(({ file }) => [file.name, file.sha256])
  // The first video is posted as it was when its upload began, the other two with the corrected
  // title, and none with the third.
  expect(Object.fromEntries(posted)).toEqual(waiting)
})
