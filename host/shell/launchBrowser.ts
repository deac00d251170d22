import puppeteer from 'puppeteer-core'

const SWITCHES = [
  '--enable-gpu-rasterization',
  '--enable-zero-copy',
  '--ignore-gpu-blocklist',
  '--enable-features=CanvasOopRasterization',
  '--disable-features=MediaRouter,GlobalMediaControls,SpareRendererForSitePerProcess',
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
  '--password-store=basic',
  '--use-mock-keychain',
  // No bars that warn of the switches above or offer to restore pages.
  '--test-type',
]

/**
 * Starts a browser that draws the application's pages, and ends with the host. `command` is the
 * browser's program, or one that runs it, with what comes before the switches.
 */
export async function launchBrowser(command: [string, ...string[]], args: string[]) {
  const [program, ...first] = command
  const browser = await puppeteer.launch({
    executablePath: program,
    pipe: true,
    defaultViewport: null,
    networkEnabled: false, // else the browser sends a copy of all that the page receives
    ignoreDefaultArgs: true,
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    args: [
      ...first,
      ...SWITCHES,
      '--remote-debugging-pipe',
      ...args,
      // Chromium refuses to start as root with its sandbox.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
  })
  // Its pipes may still break when Puppeteer has stopped listening to them, and end the host.
  for (const pipe of browser.process()?.stdio ?? []) pipe?.on('error', () => {})
  return browser
}
