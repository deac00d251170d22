import { scoreFrames } from './commands/scenes/autoshot'
import { readingJobs } from './commands/voice/readingJobs'
import { speechJobs } from './commands/voice/speechJobs'
import { answerJobs } from './lib/programs/answerJobs'

/** The process in which models run: most compute on the event loop, and some end their process. */
answerJobs({ scoreFrames, ...speechJobs, ...readingJobs })
