import { HiddenBrowser } from './HiddenBrowser'

// Opens a page, and waits to be killed.
const pages = new HiddenBrowser(process.argv[2] ?? '', () => 'data:text/html,')
await pages.open('', { width: 100, height: 100 })
console.log('open')
