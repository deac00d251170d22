import type { Desktop, Tray } from '../../host/shell/Shell'

/** What the user answers to the next dialogs, in order; without an answer a dialog is cancelled. */
interface Answers {
  openDialog: (string[] | null)[]
  saveDialog: (string | null)[]
  messageBox: number[]
}

/** A desktop that does nothing, answers dialogs as told and remembers what was asked of it. */
export function recordingDesktop() {
  const answers: Answers = { openDialog: [], saveDialog: [], messageBox: [] }
  const calls: [name: string, ...args: unknown[]][] = []
  const secrets = new Map<string, string>()
  let tray: Tray | undefined

  const records =
    (name: string) =>
    async (...args: unknown[]) => {
      calls.push([name, ...args])
    }

  const desktop: Desktop = {
    openDialog: async (options) => {
      calls.push(['openDialog', options])
      return answers.openDialog.shift() ?? null
    },
    saveDialog: async (options) => {
      calls.push(['saveDialog', options])
      return answers.saveDialog.shift() ?? null
    },
    messageBox: async (box) => {
      calls.push(['messageBox', box])
      return answers.messageBox.shift() ?? box.cancelButton
    },
    notify: (...notification) => calls.push(['notify', ...notification]),
    openUrl: records('openUrl'),
    openFolder: records('openFolder'),
    reveal: records('reveal'),
    trash: records('trash'),
    keepAwake: () => {
      calls.push(['keepAwake'])
      return () => calls.push(['letSleep'])
    },
    showTray: async (shown) => {
      tray = shown
      return true
    },
    registerScheme: records('registerScheme'),
    secrets: {
      read: async (name) => secrets.get(name) ?? null,
      write: async (name, secret) => void secrets.set(name, secret),
      remove: async (name) => void secrets.delete(name),
      protect: async (secret) => btoa(secret),
      reveal: async (protectedText) => atob(protectedText),
      areProtected: async () => false,
    },
    dispose: async () => {},
  }

  return {
    desktop,
    answers,
    /** The arguments of every call of this name, oldest first. */
    callsOf: (name: string) =>
      calls.filter(([called]) => called === name).map(([, ...args]) => args),
    pressTrayItem: (label: string) => tray?.menu.find((item) => item?.label === label)?.onClick(),
  }
}
