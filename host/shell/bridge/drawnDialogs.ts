import type { FolderListing } from '../../../common/folderListing'
import type { MessageBox, OpenDialog, SaveDialog } from '../Shell'
import styles from './drawnDialogs.css?inline'

const texts = {
  vi: { cancel: 'Huỷ', choose: 'Chọn', save: 'Lưu', up: 'Thư mục cha', empty: 'Thư mục trống' },
  en: {
    cancel: 'Cancel',
    choose: 'Choose',
    save: 'Save',
    up: 'Parent folder',
    empty: 'Empty folder',
  },
}

type ListFolder = (folder: string | null) => Promise<unknown>

/** Dialogs for desktops that have none of their own, drawn above the page. */
export function drawnDialogs(list: ListFolder) {
  return {
    async openDialog(options: OpenDialog): Promise<string[] | null> {
      const extensions = options.filters?.flatMap((filter) => filter.extensions) ?? []
      return browse(list, options.startFolder ?? null, {
        title: options.title ?? '',
        accept: t().choose,
        chooseFolder: options.directory,
        multiple: options.multiple,
        isShown: (name) =>
          extensions.length === 0 ||
          extensions.includes('*') ||
          extensions.some((extension) =>
            name.toLowerCase().endsWith(`.${extension.toLowerCase()}`),
          ),
      })
    },
    async saveDialog({ title, defaultPath = '' }: SaveDialog): Promise<string | null> {
      const split = Math.max(defaultPath.lastIndexOf('/'), defaultPath.lastIndexOf('\\'))
      const chosen = await browse(list, split > 0 ? defaultPath.slice(0, split) : null, {
        title,
        accept: t().save,
        newName: defaultPath.slice(split + 1),
        isShown: () => true,
      })
      return chosen?.[0] ?? null
    },
    messageBox(box: MessageBox): Promise<number> {
      return ask<number>(box.title, (close) => {
        const text = [box.message !== box.title && box.message, box.detail].filter(Boolean)
        const buttons = box.buttons.map((label, index) => button(label, () => close(index)))
        buttons[box.defaultButton]?.setAttribute('autofocus', '')
        return [...text.map((line) => element('p', { textContent: String(line) })), row(buttons)]
      }).then((pressed) => pressed ?? box.cancelButton)
    },
  }
}

interface Browsing {
  title: string
  accept: string
  isShown: (fileName: string) => boolean
  chooseFolder?: boolean
  multiple?: boolean
  /** The name that a new file is offered under; only when saving. */
  newName?: string
}

function browse(list: ListFolder, start: string | null, browsing: Browsing) {
  return ask<string[]>(browsing.title, (close) => {
    const { newName, chooseFolder = false, multiple = false, isShown } = browsing
    const path = element('p', { className: 'path' })
    const entries = element('ul', {})
    const name = element('input', { value: newName ?? '', ariaLabel: browsing.accept })
    const accept = button(browsing.accept, () => close(result()))
    const chosen = new Set<string>()
    let folder = ''

    const inFolder = (entry: string) => api.path.join(folder, entry)
    const result = () => {
      if (newName !== undefined) return [inFolder(name.value)]
      return chooseFolder ? [folder] : [...chosen].map(inFolder)
    }
    const update = () => {
      accept.disabled =
        newName !== undefined ? name.value.trim() === '' : !chooseFolder && !chosen.size
    }
    name.oninput = update

    async function show(next: string | null) {
      const listing = (await list(next)) as FolderListing
      folder = listing.folder
      path.textContent = folder
      chosen.clear()
      update()
      const { parent } = listing
      const files = chooseFolder ? [] : listing.files.filter(isShown)
      entries.replaceChildren(
        ...(parent === null ? [] : [item(`↑ ${t().up}`, () => show(parent))]),
        ...listing.folders.map((entry) => item(`📁 ${entry}`, () => show(inFolder(entry)))),
        ...files.map((entry) => item(entry, (pressed) => pick(entry, pressed))),
      )
      if (entries.childElementCount === 0) entries.textContent = t().empty
    }

    function pick(entry: string, pressed: HTMLElement) {
      if (newName !== undefined) name.value = entry
      else if (chosen.delete(entry)) pressed.ariaPressed = 'false'
      else {
        if (!multiple) {
          chosen.clear()
          for (const other of entries.querySelectorAll('button')) other.ariaPressed = 'false'
        }
        chosen.add(entry)
        pressed.ariaPressed = 'true'
      }
      update()
    }

    show(start)
    const buttons = row([button(t().cancel, () => close(null)), accept])
    return newName === undefined ? [path, entries, buttons] : [path, entries, name, buttons]
  })
}

/** Shows a modal box; the answer is null when the user closed it with Escape. */
function ask<Answer>(title: string, fill: (close: (answer: Answer | null) => void) => Node[]) {
  return new Promise<Answer | null>((resolve) => {
    const host = element('div', {})
    const dialog = element('dialog', { ariaLabel: title })
    const close = (answer: Answer | null) => {
      host.remove()
      resolve(answer)
    }
    dialog.oncancel = () => close(null)
    dialog.append(element('h2', { textContent: title }), ...fill(close))
    host.attachShadow({ mode: 'open' }).append(element('style', { textContent: styles }), dialog)
    document.body.append(host)
    dialog.showModal()
  })
}

const t = () => (localStorage.getItem('quorvane:language') === 'en' ? texts.en : texts.vi)

const element = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
): HTMLElementTagNameMap[Tag] =>
  Object.assign(document.createElement(tag) as HTMLElement, properties) as never

const button = (label: string, onclick: () => void) =>
  element('button', { type: 'button', textContent: label, onclick })

function item(label: string, onPress: (pressed: HTMLElement) => void) {
  const pressed = button(label, () => onPress(pressed))
  const line = element('li', {})
  line.append(pressed)
  return line
}

function row(buttons: HTMLElement[]) {
  const line = element('footer', {})
  line.append(...buttons)
  return line
}
