import puppeteer from 'puppeteer-core'

/** No browser connects to this port. */
const NOWHERE = 'https://127.0.0.1:1'

/** What the browser would do on the network for itself, or in the page for its user. */
const UNWANTED_FEATURES = [
  ...['MediaRouter', 'GlobalMediaControls', 'SpareRendererForSitePerProcess'],
  ...['AutofillServerCommunication', 'NetworkTimeServiceQuerying', 'OptimizationHints'],
  ...['Translate', 'FullscreenBubbleShowOrigin'],
]

const SWITCHES = [
  '--enable-gpu-rasterization',
  '--enable-zero-copy',
  '--ignore-gpu-blocklist',
  '--enable-features=CanvasOopRasterization',
  `--disable-features=${UNWANTED_FEATURES}`,
  '--autoplay-policy=no-user-gesture-required',
  // The page's flows go on while the window is hidden.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // What the page stores is on the disk within a second; a minute may pass otherwise.
  '--enable-aggressive-domstorage-flushing',
  // The browser draws for the application; it has no business of its own.
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-extensions',
  '--disable-sync',
  '--disable-quic',
  '--disable-breakpad',
  '--disable-domain-reliability',
  '--metrics-recording-only',
  '--no-pings',
  // Some of its parts ask for updates and accounts all the same.
  `--component-updater=url-source=${NOWHERE}`,
  `--gaia-url=${NOWHERE}`,
  // No bars that warn of the switches above or offer to restore pages.
  '--test-type',
]

/** The application's own pages store nothing that would be worth the system's question for a key. */
const WITHOUT_KEYS = ['--password-store=basic', '--use-mock-keychain']

/**
 * Starts a browser that draws the application's pages, and ends with the host. `command` is the
 * browser's program, or one that runs it, with what comes before the switches. Without `crashDir`, it
 * would put its crashes and a number of its own for this computer into the user's folder.
 */
export async function launchBrowser(
  command: [string, ...string[]],
  crashDir: string,
  args: string[],
  { keepsSignIns = false } = {},
) {
  const [program, ...first] = command
  const hasNoWindow = args.includes('--no-startup-window')
  const browser = await puppeteer.launch({
    executablePath: program,
    pipe: true,
    defaultViewport: null,
    networkEnabled: false, // else the browser sends a copy of all that the page receives
    ignoreDefaultArgs: true,
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    env: { ...process.env, BREAKPAD_DUMP_LOCATION: crashDir },
    waitForInitialPage: !hasNoWindow,
    args: [
      ...first,
      ...SWITCHES,
      ...(keepsSignIns ? [] : WITHOUT_KEYS),
      '--remote-debugging-pipe',
      ...args,
      // Without a page, it would get its start page from the web.
      ...(hasNoWindow || args.some((arg) => arg.startsWith('--app=')) ? [] : ['about:blank']),
      // Chromium refuses to start as root with its sandbox.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
  })
  // Its pipes may still break when Puppeteer has stopped listening to them, and end the host.
  for (const pipe of browser.process()?.stdio ?? []) pipe?.on('error', () => {})
  return browser
}
