// `npm start`: sets up what is missing, builds what has changed, and starts the application.

// All work on files shares these threads, and a drive that stops answering keeps those in use there.
// Node.js reads their number before it loads the first ES module, which is why this file is none.
process.env.UV_THREADPOOL_SIZE ??= '32'

async function start() {
  const { setUp } = await import('./setUp.mjs')
  await setUp()
  const { runApplication } = await import('./run.mjs')
  await runApplication()
}

start()
