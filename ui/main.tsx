/*
 * Starts the page and decides what it shows. What `beginTurn` returns makes the choice: a truthy
 * value leads to the waiting screen alone, otherwise the session token is loaded and the whole app
 * is rendered inside its providers.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { RouterProvider } from '@tanstack/react-router'
import { createRoot } from 'react-dom/client'
import { appRouter } from './app/appRouter'
import { ErrorBoundary } from './app/startUp/ErrorBoundary'
import { installGlobalErrorHooks } from './app/startUp/installGlobalErrorHooks'
import { OtherPageScreen } from './app/startUp/OtherPageScreen'
import { beginTurn } from './app/startUp/pageTurn'
import { UpdateProvider } from './app/update/UpdateProvider'
import { queryClient } from './client/queryClient'
import { installBookmarkFetch } from './online/bookmarkFetch'
import { loadSessionToken } from './online/session'
import './i18n/i18n'
import { Announcer } from './kit/overlays/Announcer'
import { Toaster } from './kit/overlays/Toaster'
import { ThemeProvider } from './kit/theme'

// Both are installed before the first `await`, so they are in place while the turn and the token
// are still pending.
installGlobalErrorHooks()
installBookmarkFetch()

const container = document.getElementById('root')
const waiting = await beginTurn()
if (container && waiting) {
  // Rendered without the providers, so this screen can't count on the router, the theme or the
  // query client from them.
  createRoot(container).render(<OtherPageScreen waiting={waiting} />)
} else if (container) {
  await loadSessionToken()
  createRoot(container).render(
    <ErrorBoundary>
      <ThemeProvider>
        <QueryClientProvider client={queryClient}>
          <UpdateProvider>
            <RouterProvider router={appRouter} />
          </UpdateProvider>
          <Toaster />
          <Announcer />
        </QueryClientProvider>
      </ThemeProvider>
    </ErrorBoundary>,
  )
}
