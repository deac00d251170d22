import { QueryClientProvider } from '@tanstack/react-query'
import { createRoot } from 'react-dom/client'
import { queryClient } from './app/queryClient'
import { loadSessionToken } from './app/session'
import { StatusPage } from './StatusPage'
import './status.css'

const container = document.getElementById('root')
if (container) {
  await loadSessionToken()
  createRoot(container).render(
    <QueryClientProvider client={queryClient}>
      <StatusPage />
    </QueryClientProvider>,
  )
}
