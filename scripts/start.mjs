// `npm start`: sets up what is missing, builds what has changed, and starts the application.
import { setUp } from './setUp.mjs'

await setUp()
const { runApplication } = await import('./run.mjs')
await runApplication()
