import * as combo from './commands/videos/combo'

/*
 * What WorkerThread runs beside the host. Each function takes one argument; the argument and the
 * answer are copied from thread to thread.
 */

export const generateComboSpecs = (args: Parameters<typeof combo.generateComboSpecs>) =>
  combo.generateComboSpecs(...args)
