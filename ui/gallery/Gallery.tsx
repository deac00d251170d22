/*
 * Chooses a gallery page by the hash of the address and shows it under a bar of links, with
 * buttons for language and theme. The table of pages joins the fixed ones with those found in the
 * area folders, whose names are made from their exports: VoicePage would become "voice". Found
 * pages are spread last, so one with the name of a fixed page replaces it. The links only change
 * the hash; the hashchange event then makes Gallery render the new page. Toaster and Announcer are
 * mounted once, outside the page, so they stay when it changes.
 */
import { type ComponentType, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { switchLanguage } from '../i18n/i18n'
import { Button } from '../kit/controls/Button'
import { Announcer } from '../kit/overlays/Announcer'
import { Toaster } from '../kit/overlays/Toaster'
import { useTheme } from '../kit/theme'
import { BrandPage } from './BrandPage'
import { ContentPage } from './ContentPage'
import { ControlsPage } from './ControlsPage'
import { FramePage } from './FramePage'
import { JobPage } from './JobPage'
import { MediaPage } from './MediaPage'
import { OverlaysPage } from './OverlaysPage'
import { StartPage } from './StartPage'
import { UpdatePage } from './UpdatePage'

/** By the names of their files; each exports a component of the same name. */
const areaPages = import.meta.glob<Record<string, ComponentType>>('../areas/*/gallery/*Page.tsx', {
  eager: true,
})

/** The part of the address after "#" names the page. */
const PAGES: Record<string, ComponentType> = {
  controls: ControlsPage,
  overlays: OverlaysPage,
  content: ContentPage,
  frame: FramePage,
  job: JobPage,
  media: MediaPage,
  brand: BrandPage,
  start: StartPage,
  update: UpdatePage,
  ...Object.fromEntries(
    Object.values(areaPages).flatMap((file) =>
      Object.entries(file).map(([name, page]) => [name.replace(/Page$/, '').toLowerCase(), page]),
    ),
  ),
}

/**
 * Defined outside the component so that its identity is stable; a new function on each render
 * would make React unsubscribe and subscribe again each time. It returns the cleanup that
 * useSyncExternalStore expects.
 */
const subscribeToAddress = (listener: () => void) => {
  addEventListener('hashchange', listener)
  return () => removeEventListener('hashchange', listener)
}

/** Every control and composite in its states, for whoever builds a screen from them. */
export function Gallery() {
  const { i18n } = useTranslation()
  const { theme, setTheme } = useTheme()
  // slice(1) drops the "#", so "#job" gives "job". Without a hash the result is an empty string,
  // which || turns into 'controls'.
  const page = useSyncExternalStore(subscribeToAddress, () => location.hash.slice(1)) || 'controls'
  // An unknown name shows the controls too, but page keeps that name, so no link in the bar is
  // marked as current.
  const Page = PAGES[page] ?? ControlsPage
  return (
    <div className="flex h-full flex-col">
      <nav
        aria-label="Gallery"
        className="flex flex-wrap items-center gap-1 border-b bg-sidebar px-3 py-1.5"
      >
        {Object.keys(PAGES).map((name) => (
          <Button
            key={name}
            size="sm"
            variant={name === page ? 'secondary' : 'ghost'}
            aria-current={name === page ? 'page' : undefined}
            render={<a href={`#${name}`}>{name}</a>}
          />
        ))}
        <span className="grow" />
        <Button
          size="sm"
          variant="outline"
          onClick={() => switchLanguage(i18n.language === 'vi' ? 'en' : 'vi')}
        >
          {i18n.language}
        </Button>
        <Button
          size="sm"
          variant="outline"
          onClick={() => setTheme(theme === 'dark' ? 'light' : 'dark')}
        >
          {theme}
        </Button>
      </nav>
      <div className="min-h-0 grow overflow-auto">
        <Page />
      </div>
      <Toaster />
      <Announcer />
    </div>
  )
}
