import { Component, type ErrorInfo, type ReactNode } from 'react'
import { describeError, logError } from '../../client/logging'
import { i18n } from '../../i18n/i18n'
import { hideSplash } from './hideSplash'

interface ErrorBoundaryState {
  failure: { error: unknown } | null
}

/** The same line wherever drawing fails. */
export const logDrawingFailure = (error: unknown, { componentStack }: ErrorInfo): void =>
  logError(`[ErrorBoundary] ${describeError(error)} ${componentStack}`)

/** When more than one screen can't be drawn. What it shows needs nothing that could have failed too. */
export class ErrorBoundary extends Component<{ children: ReactNode }, ErrorBoundaryState> {
  override state: ErrorBoundaryState = { failure: null }

  static getDerivedStateFromError = (error: unknown): ErrorBoundaryState => ({ failure: { error } })

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    logDrawingFailure(error, info)
    hideSplash() // when it happens during the first checks, nobody else does
  }

  override render() {
    const { failure } = this.state
    return failure ? <ErrorFallback error={failure.error} /> : this.props.children
  }
}

/** On the overview: the place in the address may be to blame. */
function startAgain() {
  history.replaceState(null, '', '/')
  location.reload()
}

const FONT = 'system-ui, sans-serif'

const ErrorFallback = ({ error }: { error: unknown }) => (
  <main
    style={{
      display: 'flex',
      height: '100%',
      flexDirection: 'column',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 16,
      background: '#09090b',
      color: '#fafafa',
      fontFamily: FONT,
    }}
  >
    <img src="/icon.svg" alt="" width={64} height={64} />
    <h1 style={{ margin: 0, fontSize: 20, fontWeight: 700 }}>{i18n.t('error.boundaryTitle')}</h1>
    <pre
      style={{
        maxWidth: 600,
        margin: 0,
        color: '#a1a1aa',
        fontSize: 12,
        textAlign: 'center',
        whiteSpace: 'pre-wrap',
        overflowWrap: 'anywhere',
      }}
    >
      {error instanceof Error ? error.message : ''}
    </pre>
    <button
      type="button"
      onClick={startAgain}
      style={{
        padding: '8px 16px',
        border: 0,
        borderRadius: 6,
        background: '#fafafa',
        color: '#09090b',
        font: `500 14px ${FONT}`,
      }}
    >
      {i18n.t('error.boundaryReload')}
    </button>
  </main>
)
