/*
 * Shows the gallery as a page of its own. The import of `fakeHost` stands first because modules
 * run in import order, so `api` and the replaced `fetch` exist before the others run.
 */
import './fakeHost'
import { QueryClientProvider } from '@tanstack/react-query'
import { createRoot } from 'react-dom/client'
import { queryClient } from '../client/queryClient'
import '../i18n/i18n'
import '../kit/theme.css'
import { applyTheme, storedTheme, ThemeProvider } from '../kit/theme'
import { Gallery } from './Gallery'

// The application's own page does this before the first frame.
applyTheme(storedTheme() ?? 'system')

createRoot(document.getElementById('root') as HTMLElement).render(
  <ThemeProvider>
    <QueryClientProvider client={queryClient}>
      <Gallery />
    </QueryClientProvider>
  </ThemeProvider>,
)
