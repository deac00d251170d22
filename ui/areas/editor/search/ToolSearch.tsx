/*
 * Lets the user find an editor tool by typing, and open it from the results. Whether the dialog is
 * open lives in the shared atom `isSearchingTools`, which the button, the keyboard shortcut, the
 * dialog itself and a chosen result all set. Inside, the tools for the chosen clip and those of
 * the timeline are translated, narrowed down by `matchTools` and listed; the list component does
 * no filtering of its own.
 */
import { Autocomplete } from '@base-ui/react/autocomplete'
import { useAtom } from '@xstate/store-react'
import { ArrowDown, ArrowUp, Search } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { isBehindDialog } from '../../../kit/isBehindDialog'
import { Dialog, DialogPopup } from '../../../kit/overlays/Dialog'
import { useWork } from '../../../project/work'
import { keysText } from '../../../timeline/keys'
import { useChosenClip } from '../inspector/useChosenClip'
import { isSearchingTools } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { matchTools, type ToolItem } from './matchTools'
import { timelineTools } from './timelineTools'
import { type ToolTab, toolsFor } from './toolRegistry'

const KEYS = keysText('Mod+K')

/** Finds a tool by its name. Its keys open and close it, also while the user types elsewhere. */
export function ToolSearch() {
  const { t } = useTranslation()
  const isOpen = useAtom(isSearchingTools)
  // Needed for more than the markup: the shortcut checks from this element whether another dialog
  // lies over the editor.
  const button = useRef<HTMLButtonElement>(null)
  const label = t('videoEditor.rail.search')
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent) {
      // Ctrl or Cmd alone counts. With Alt or Shift the keys are left to whatever else uses them.
      const isMeant = (event.ctrlKey || event.metaKey) && !event.altKey && !event.shiftKey
      if (!isMeant || event.key.toLowerCase() !== 'k') return
      // Done before it is known whether the search may open, so the browser's own use of these
      // keys is held back in either case.
      event.preventDefault()
      // Read from the atom at the time of the press. The effect runs once, so `isOpen` from the
      // render would stay at its first value here.
      const wasOpen = isSearchingTools.get()
      // Closing is always allowed, as the open search is itself a dialog over the button. Opening
      // is refused while the button is behind some other dialog.
      if (wasOpen || !isBehindDialog(button.current)) isSearchingTools.set(!wasOpen)
    }
    addEventListener('keydown', onKeyDown)
    return () => removeEventListener('keydown', onKeyDown)
  }, [])
  return (
    <>
      <Button
        ref={button}
        variant="ghost"
        size="sm"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => isSearchingTools.set(true)}
      >
        <Search />
        {label}
        <kbd className="font-normal font-sans text-muted-foreground text-xs">{KEYS}</kbd>
      </Button>
      <Dialog open={isOpen} onOpenChange={isSearchingTools.set}>
        <DialogPopup
          aria-label={label}
          showCloseButton={false}
          viewportClassName="grid-rows-[10dvh_auto_1fr]"
          className="max-h-[70dvh] max-w-xl overflow-clip"
        >
          <ToolPalette />
        </DialogPopup>
      </Dialog>
    </>
  )
}

/**
 * The order of the buttons. Each name is also the last part of a translation key, so a new tab
 * needs a text as well.
 */
const TABS: (ToolTab | 'all')[] = ['all', 'look', 'motion', 'sound', 'text']

function ToolPalette() {
  const { t } = useTranslation()
  // Without a chosen clip, `toolsFor` gets no kind and marks each clip tool with what it needs. An
  // empty query hides such tools, so only the panels are listed then, and the footer asks for a
  // clip instead of explaining the arrow keys.
  const chosen = useChosenClip()
  const [query, setQuery] = useState('')
  const [tab, setTab] = useState<ToolTab | 'all'>('all')
  // Worked out at each render, since what a tool needs depends on the selection and the playhead
  // at that moment.
  const tools = [...toolsFor(chosen?.kind), ...timelineTools(useWork(editorWork))]
  // The texts are translated before the search, because `matchTools` compares the query with the
  // label and hint in the user's language.
  const items = tools.map((tool) => ({
    ...tool,
    label: t(tool.labelKey),
    hint: t(tool.hintKey),
  }))
  // Already filtered and ranked, which is why the list below gets `filter={null}`: a second filter
  // would drop tools that matched by their keywords alone.
  const found = matchTools(items, tab, query)
  return (
    <Autocomplete.Root
      open
      inline
      items={found}
      filter={null}
      value={query}
      onValueChange={(next, { reason }) => {
        // Pressing a result also reports a new value for the input. Taking that over would replace
        // what the user typed.
        if (reason !== 'item-press') setQuery(next)
      }}
      autoHighlight="always"
      keepHighlight
    >
      <div className="flex items-center gap-2 border-b ps-4">
        <Search aria-hidden className="size-4 shrink-0 text-muted-foreground" />
        <Autocomplete.Input
          className="h-12 w-full bg-transparent pe-4 outline-none placeholder:text-muted-foreground/72"
          placeholder={t('videoEditor.toolSearch.placeholder')}
          aria-label={t('videoEditor.toolSearch.placeholder')}
        />
      </div>
      <div className="flex flex-wrap gap-1 border-b px-3 py-2">
        {TABS.map((one) => (
          <Button
            key={one}
            size="sm"
            variant={one === tab ? 'secondary' : 'ghost'}
            aria-pressed={one === tab}
            onPointerDown={(event) => event.preventDefault()} // the user goes on typing
            onClick={() => setTab(one)}
          >
            {t(`videoEditor.toolSearch.tab.${one}`)}
          </Button>
        ))}
      </div>
      <Autocomplete.Empty className="px-4 py-10 text-center text-muted-foreground text-sm empty:hidden">
        {t('videoEditor.toolSearch.empty')}
      </Autocomplete.Empty>
      <Autocomplete.List className="min-h-0 scroll-py-2 overflow-y-auto overscroll-contain p-2 data-empty:hidden">
        {(item: ToolItem) => <ToolResult key={item.id} item={item} />}
      </Autocomplete.List>
      <footer className="flex shrink-0 items-center justify-between gap-4 border-t px-4 py-2.5 text-muted-foreground text-xs">
        <span>{t('videoEditor.toolSearch.count', { count: found.length })}</span>
        {chosen || query ? (
          <span className="flex items-center gap-1 [&>svg]:size-3.5">
            <ArrowUp aria-hidden />
            <ArrowDown aria-hidden />
            {t('videoEditor.toolSearch.keys')}
          </span>
        ) : (
          <span>{t('videoEditor.toolSearch.needClip')}</span>
        )}
      </footer>
    </Autocomplete.Root>
  )
}

/**
 * A tool that needs something first is disabled and shows that need in place of its hint, so the
 * user learns why it can't be opened.
 */
function ToolResult({ item }: { item: ToolItem }) {
  const { t } = useTranslation()
  return (
    <Autocomplete.Item
      value={item}
      disabled={item.needs !== undefined}
      className="grid cursor-pointer gap-0.5 rounded-lg px-3 py-2 text-sm outline-none data-disabled:cursor-default data-highlighted:bg-accent"
      onClick={() => {
        // Closed first, so that `open()` already finds the search marked as closed when it opens a
        // panel, sets the focus or runs a command.
        isSearchingTools.set(false)
        item.open()
      }}
    >
      <span className="flex items-center gap-2 font-medium in-data-disabled:text-muted-foreground">
        {item.label}
        <Badge variant="secondary">{t(`videoEditor.toolSearch.group.${item.group}`)}</Badge>
      </span>
      <span className="text-muted-foreground">{item.needs ?? item.hint}</span>
    </Autocomplete.Item>
  )
}
