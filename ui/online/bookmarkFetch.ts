import { API_BASE } from './service'

const HEADER = 'x-d1-bookmark'
const STORED_KEY = 'd1-bookmark'

let installed = false

/**
 * The service answers from copies of its database. Its answers bring a bookmark, and a request that
 * carries the latest one is answered by a copy that knows all that this window has seen.
 */
export function installBookmarkFetch(): void {
  if (installed) return
  installed = true
  const plainFetch = globalThis.fetch
  let bookmark = readStored()

  globalThis.fetch = async (input, init) => {
    const url = input instanceof Request ? input.url : String(input)
    if (!API_BASE || !url.startsWith(API_BASE)) return plainFetch(input, init)
    const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : {}))
    headers.set(HEADER, bookmark ?? 'first-unconstrained')
    const response = await plainFetch(input, { ...init, headers })
    const latest = response.headers.get(HEADER)
    if (latest) {
      bookmark = latest
      store(latest)
    }
    return response
  }
}

// Without storage, the bookmark lasts as long as the page.
function readStored() {
  try {
    return sessionStorage.getItem(STORED_KEY)
  } catch {
    return null
  }
}

function store(bookmark: string) {
  try {
    sessionStorage.setItem(STORED_KEY, bookmark)
  } catch {}
}
