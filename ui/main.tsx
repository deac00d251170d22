import { QueryClientProvider } from '@tanstack/react-query'
import { RouterProvider } from '@tanstack/react-router'
import { createRoot } from 'react-dom/client'
import { appRouter } from './app/appRouter'
import { queryClient } from './app/queryClient'
import { loadSessionToken } from './online/session'
import './i18n/i18n'
import './kit/theme.css'
import { Toaster } from './kit/overlays/Toaster'
import { ThemeProvider } from './kit/theme'

const container = document.getElementById('root')
if (container) {
  await loadSessionToken()
  createRoot(container).render(
    <ThemeProvider>
      <QueryClientProvider client={queryClient}>
        <RouterProvider router={appRouter} />
        <Toaster />
      </QueryClientProvider>
    </ThemeProvider>,
  )
}
