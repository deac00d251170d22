import type { Page } from 'puppeteer-core'
import { invoke, type startApplication } from './application'
import { dropFiles } from './dropFiles'
import { PROJECT_NAME } from './project'
import { signIn } from './signIn'

/** A workflow that exports videos, in a new project of a signed-in user. */
export async function openExportWorkflow(
  app: Awaited<ReturnType<typeof startApplication>>,
  workflow: 'scene-workflow' | 'title-workflow',
  name = PROJECT_NAME,
) {
  const { page } = app
  const request = { name, parentPath: app.folder }
  const { id, dir = '' } = await invoke(page, 'create_project', request)
  await signIn(app)
  await page.goto(new URL(`/projects/${id}/${workflow}`, page.url()).href)
  return { projectDir: dir, ...stepsOn(page) }
}

/** What the user does on the canvas of such a workflow. */
export const stepsOn = (page: Page) => ({
  /** Drops files on the list of videos. */
  async drop(files: string[]) {
    const list = await page.waitForSelector('.react-flow__node[data-id=videos] [data-slot=card]')
    const { x = 0, y = 0 } = (await list?.boundingBox()) ?? {}
    await dropFiles(page, files, { x: x + 50, y: y + 50 })
  },

  /** Presses the last button with this text or name, in any step or dialog. */
  async press(text: string) {
    await page.waitForFunction(
      (text) => {
        const buttons = document.querySelectorAll<HTMLButtonElement>(
          ':is(.react-flow__node, [role$=dialog]) button:not(:disabled, [aria-disabled=true])',
        )
        const isMeant = ({ textContent, ariaLabel }: Element) =>
          textContent?.trim() === text || ariaLabel === text
        const button = [...buttons].findLast(isMeant)
        button?.click()
        return button !== undefined
      },
      {},
      text,
    )
  },

  sees: (text: string) => page.waitForSelector(`::-p-text(${text})`),
})
