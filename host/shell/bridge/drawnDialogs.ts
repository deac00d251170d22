/*
 * Draws file choosers, message boxes and the notice of a refused connection as modal boxes inside
 * the page. Each goes through `ask`, which shows a box and resolves once with its answer, or with
 * null when it was dismissed. The file choosers share `browse`, which gets each folder's content
 * from the host through `list` and turns names into full paths by the folder now shown. They read
 * the global `api.path`, so it has to be in place before one opens.
 */
import type { FolderListing } from '../folderListing'
import type { MessageBox, OpenDialog, SaveDialog } from '../Shell'
import styles from './drawnDialogs.css?inline'

const texts = {
  vi: {
    cancel: 'Huỷ',
    choose: 'Chọn',
    save: 'Lưu',
    replace: 'Thay file cũ',
    up: 'Thư mục cha',
    refused: 'Địa chỉ này không còn dùng được',
    remedy: 'Hãy mở địa chỉ mà ứng dụng đã in ra trong lần khởi động gần nhất.',
    retry: 'Thử lại',
  },
  en: {
    cancel: 'Cancel',
    choose: 'Choose',
    save: 'Save',
    replace: 'Replace file',
    up: 'Parent folder',
    refused: 'This address no longer works',
    remedy: 'Open the address that the app printed when it last started.',
    retry: 'Try again',
  },
}

/**
 * Null stands for no particular folder; the listing that comes back says which one it shows.
 */
type ListFolder = (folder: string | null) => Promise<unknown>

/** Dialogs for desktops that have none of their own, drawn above the page. */
export function drawnDialogs(list: ListFolder) {
  return {
    async openDialog(options: OpenDialog): Promise<string[] | null> {
      // The extensions of all filters count together, as there is no control to switch between
      // filters.
      const extensions = options.filters?.flatMap((filter) => filter.extensions) ?? []
      return browse(list, options.startFolder ?? null, {
        title: options.title,
        accept: t().choose,
        chooseFolder: options.directory,
        multiple: options.multiple,
        // The dot is part of the comparison: 'jpg' lets 'Photo.JPG' through but not 'myjpg'.
        isShown: (name) =>
          extensions.length === 0 ||
          extensions.includes('*') ||
          extensions.some((extension) =>
            name.toLowerCase().endsWith(`.${extension.toLowerCase()}`),
          ),
      })
    },
    async saveDialog({ title, defaultPath = '' }: SaveDialog): Promise<string | null> {
      // A folder of '.' means that the default path is a bare name. Of '/home/a/film.mp4', the
      // last separator is at 7, so the name starts at 8; without a separator, -1 + 1 keeps the
      // whole text.
      const folder = api.path.dirname(defaultPath)
      const chosen = await browse(list, folder === '.' ? null : folder, {
        title,
        accept: t().save,
        newName: defaultPath.slice(defaultPath.lastIndexOf(api.path.sep) + 1),
        isShown: () => true,
      })
      return chosen?.[0] ?? null
    },
    messageBox(box: MessageBox): Promise<number> {
      // The answer is the button's index. Only null, from Escape, turns into the cancel button;
      // index 0 stays a valid answer.
      return ask<number>(box.title, (close) => {
        const text = [box.message !== box.title && box.message, box.detail].filter(Boolean)
        const buttons = box.buttons.map((label, index) => button(label, () => close(index)))
        buttons[box.defaultButton]?.setAttribute('autofocus', '')
        return [...text.map((line) => element('p', { textContent: String(line) })), row(buttons)]
      }).then((pressed) => pressed ?? box.cancelButton)
    },
  }
}

/** For a browser of the user's own that was given no key, or that of an earlier run. */
export const explainRefusal = () =>
  ask(t().refused, (close) => [
    element('p', { textContent: t().remedy }),
    row([button(t().retry, () => close(null))]),
  ])

interface Browsing {
  title: string
  accept: string
  isShown: (fileName: string) => boolean
  chooseFolder?: boolean
  multiple?: boolean
  /** The name that a new file is offered under; only when saving. */
  newName?: string
}

/**
 * Lets the user walk through folders and answers full paths, or null when cancelled. `listing`,
 * `chosen` and `latest` describe the folder on view: `show` replaces all three together, and
 * `update` has to run after any change to them or to the name, to keep the accept button right.
 */
function browse(list: ListFolder, start: string | null, browsing: Browsing) {
  return ask<string[]>(browsing.title, (close) => {
    const { newName, chooseFolder = false, multiple = false, isShown } = browsing
    // An empty name still means saving, as when the caller gave no default path.
    const isSaving = newName !== undefined
    const path = element('p', { className: 'path' })
    const entries = element('ul', {})
    // Made in every mode, so that `pick` can write to it, but part of the box only when saving.
    const name = element('input', {
      value: newName ?? '',
      ariaLabel: browsing.accept,
      autofocus: true,
      onfocus: () => name.select(),
    })
    const accept = button(browsing.accept, () => (isSaving ? save() : close(answer())))
    const chosen = new Set<string>()
    let latest = ''
    let listing: FolderListing = { folder: '', parent: null, folders: [], files: [] }

    // When choosing a folder, the answer is the one on view. Picked files come in the order in
    // which they were chosen.
    function answer() {
      const names = isSaving ? [name.value.trim()].filter(Boolean) : [...chosen]
      return chooseFolder ? [listing.folder] : names.map(inFolder)
    }
    /** What the user types may be a full path. */
    function inFolder(entry: string) {
      // With '/home/a' on view, 'b.mp4' becomes '/home/a/b.mp4', while '/tmp/b.mp4' stays as it
      // is.
      return api.path.resolve(listing.folder, entry)
    }
    // Knows only the files of the folder on view, which is why `save` shows a file's folder before
    // it trusts the result. It looks at all files, not just the shown ones.
    const isTaken = () =>
      isSaving && answer().some((path) => listing.files.map(inFolder).includes(path))
    function update() {
      accept.disabled = answer().length === 0
      accept.textContent = isTaken() ? t().replace : browsing.accept
    }

    // With '/home/a' on view and '/videos/old.mp4' typed, the first press lists '/videos'. If
    // old.mp4 is there, the button now offers to replace it and a second press closes the box;
    // otherwise the first press already does.
    async function save() {
      const [path = ''] = answer()
      const folder = api.path.dirname(path)
      if (folder !== listing.folder) {
        // The field gets the full path before the folder changes. A typed 'sub/b.mp4' would
        // otherwise be resolved again within 'sub' and point to 'sub/sub/b.mp4'.
        name.value = path
        await show(folder)
        if (isTaken()) return name.select() // the button asks now
      }
      // The name of an existing folder leads into that folder instead of being saved to, and the
      // offered name returns to the field.
      if (!listing.folders.map(inFolder).includes(path)) return close([path])
      name.value = newName ?? ''
      await show(path)
      name.select()
    }

    async function enter(folder: string) {
      await show(folder)
      // The button that was pressed has just been replaced, so the keyboard would be left without
      // a place in the list.
      entries.querySelector('button')?.focus()
    }
    async function show(folder: string | null) {
      listing = (await list(folder)) as FolderListing
      const { parent, folders, files } = listing
      path.textContent = listing.folder
      entries.replaceChildren(
        ...(parent === null ? [] : [item(`↑ ${t().up}`, () => enter(parent))]),
        ...folders.map((entry) => item(`▸ ${entry}`, () => enter(inFolder(entry)))),
        ...(chooseFolder ? [] : files.filter(isShown)).map((entry) =>
          item(entry, ({ shiftKey }) => pick(entry, shiftKey), 'false'),
        ),
      )
      // Choices are bare names and would mean other files in the new folder.
      chosen.clear()
      latest = ''
      update()
    }

    /** With Shift, all files from the one that was pressed before are chosen. */
    function pick(entry: string, withShift: boolean) {
      const shown = listing.files.filter(isShown)
      // With a, b, c and d shown, d pressed before and b now, the indexes 3 and 1 are sorted to 1
      // and 3, so b, c and d are added. With nothing pressed before, `indexOf` gives -1 and the
      // press counts as a plain one.
      const [from = 0, to = 0] = [latest, entry]
        .map((name) => shown.indexOf(name))
        .sort((a, b) => a - b)
      if (multiple && withShift && from >= 0) {
        for (const name of shown.slice(from, to + 1)) chosen.add(name)
      } else if (!chosen.delete(entry)) {
        // Reached only when the entry wasn't chosen yet; `delete` has otherwise just taken it out,
        // so that a second press undoes the first.
        if (!multiple) chosen.clear()
        chosen.add(entry)
      }
      latest = entry
      // Only files carry `aria-pressed`, and their label is the bare name that `chosen` holds.
      for (const file of entries.querySelectorAll<HTMLElement>('[aria-pressed]')) {
        file.ariaPressed = String(chosen.has(file.textContent))
      }
      name.value = entry
      update()
    }

    name.oninput = update
    name.onkeydown = (event) => {
      if (event.key !== 'Enter') return
      event.preventDefault() // or it would also press what gets the keyboard back
      // A disabled button ignores this, so Enter does nothing while the name is empty.
      accept.click()
    }
    // Not awaited: the box opens at once and fills when the listing arrives.
    show(start)
    const buttons = row([button(t().cancel, () => close(null)), accept])
    return isSaving ? [path, entries, name, buttons] : [path, entries, buttons]
  })
}

/** Shows a modal box; the answer is null when the user closed it with Escape. */
function ask<Answer>(title: string, fill: (close: (answer: Answer | null) => void) => Node[]) {
  return new Promise<Answer | null>((resolve) => {
    // An open dialog of the page listens for Escape too, and would take it for itself.
    const host = element('div', { onkeydown: (event) => event.stopPropagation() })
    const dialog = element('dialog', { ariaLabel: title })
    const close = (answer: Answer | null) => {
      dialog.close() // gives the keyboard back, which a dialog that is merely removed does not
      host.remove()
      resolve(answer)
    }
    // Runs after every closing, also after `close` itself. By then the promise is settled and the
    // box removed, so the second call changes nothing; after Escape, it is the one that answers
    // null.
    dialog.onclose = () => close(null)
    dialog.append(element('h2', { textContent: title }), ...fill(close))
    // The shadow root keeps the page's style rules and these apart.
    host.attachShadow({ mode: 'open' }).append(element('style', { textContent: styles }), dialog)
    // `showModal` throws for a dialog that isn't in the document yet.
    document.body.append(host)
    dialog.showModal()
  })
}

/**
 * Read anew for each text, so the next box follows a change of language. Anything but 'en' gives
 * Vietnamese.
 */
const t = () => (localStorage.getItem('quorvane:language') === 'en' ? texts.en : texts.vi)

const element = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
): HTMLElementTagNameMap[Tag] =>
  Object.assign(document.createElement(tag) as HTMLElement, properties) as never

const button = (label: string, onclick: (press: MouseEvent) => void) =>
  element('button', { type: 'button', textContent: label, onclick })

/** A folder, or a file that can be chosen and says whether it is. */
function item(label: string, onPress: (press: MouseEvent) => void, ariaPressed?: 'false') {
  const line = element('li', {})
  // 'false' is a text and therefore truthy, so files get the attribute; for folders,
  // `Object.assign` skips the undefined.
  line.append(Object.assign(button(label, onPress), ariaPressed && { ariaPressed }))
  return line
}

function row(buttons: HTMLElement[]) {
  const line = element('footer', {})
  line.append(...buttons)
  return line
}
