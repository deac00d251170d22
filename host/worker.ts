/*
 * Holds jobs for a worker thread and passes their requests to the modules that do the work. Some
 * modules are imported inside the call, so that they load at the first such job.
 */
import * as combo from './commands/videos/combo'
import type { Jobs } from './services/WorkerThread'

export { cutOut } from './overlay/cutOut'

export const joinPackets: Jobs['joinPackets'] = async (job) => {
  const { joinPackets } = await import('./lib/media/joinPackets') // loads much
  return joinPackets(job)
}

export const decodeHeic: Jobs['decodeHeic'] = async (job) => {
  const { decodeHeic } = await import('./lib/media/decodeHeic') // loads much
  return decodeHeic(job)
}

export const unpack: Jobs['unpack'] = async (job) => {
  const { unpack } = await import('./lib/unpack') // rarely needed
  return unpack(job)
}

/**
 * The fields go over by position, so their order must match the parameters.
 */
export const generateComboSpecs: Jobs['generateComboSpecs'] = (request) =>
  combo.generateComboSpecs(
    request.clips,
    request.count,
    request.tolerance,
    request.outputStartIndex,
    request.sectionDurations,
    request.made,
  )
