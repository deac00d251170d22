/*
 * Joins the handlers of all rooms into one registry and has answerRequests find them there by
 * channel name. The rooms share one host, whose runForPage ties work to the page, while runToEnd
 * adds no such tie.
 */
import { desktopRows } from '../commands/desktop/rows'
import { downloaderRows } from '../commands/downloader/rows'
import { downloadRows } from '../commands/downloads/rows'
import { driveRows } from '../commands/drive/rows'
import { editorRows } from '../commands/editor/rows'
import { mediaRows } from '../commands/media/rows'
import { projectRows } from '../commands/projects/rows'
import type { Host, Registry } from '../commands/room'
import { sceneRows } from '../commands/scenes/rows'
import { tiktokRows } from '../commands/tiktok/rows'
import { titleRows } from '../commands/titles/rows'
import { videoRows } from '../commands/videos/rows'
import { voiceRows } from '../commands/voice/rows'
import { answerRequests } from './answerRequests'

/** Answers the page's requests from the rows of all rooms. */
export function registerIpcHandlers(given: Omit<Host, 'runForPage'>) {
  const { runToEnd, window } = given
  // The signal is read at each call and not once here, so work is tied to the one that the window
  // has when it starts.
  const host: Host = { ...given, runForPage: (work) => runToEnd(work, { signal: window.pageGone }) }
  // Channel names must differ between rooms: of two rows with the same name, the later one
  // silently wins.
  const registry: Registry = {
    ...desktopRows(host),
    ...downloadRows(host),
    ...downloaderRows(host),
    ...projectRows(host),
    ...mediaRows(host),
    ...titleRows(host),
    ...videoRows(host),
    ...sceneRows(host),
    ...editorRows(host),
    ...voiceRows(host),
    ...driveRows(host),
    ...tiktokRows(host),
  }
  return answerRequests(registry)
}
