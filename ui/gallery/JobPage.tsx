/*
 * Shows the panels of a job in order: nothing made yet, at work, and finished. Small local
 * components fill in the texts and the fixed numbers, so each sample states just what differs.
 * Nothing runs here: progress is a pair of constants and the handlers do nothing.
 */
import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { Alert, AlertTitle } from '../kit/content/Alert'
import { Button } from '../kit/controls/Button'
import { Card } from '../kit/controls/Card'
import { JobEmpty } from '../kit/job/JobEmpty'
import { JobFinished } from '../kit/job/JobFinished'
import { JobWorking } from '../kit/job/JobWorking'
import { Sample, Samples } from './Sample'
import { LONG_NAME } from './sampleData'
import { sampleThumbnail } from './sampleThumbnail'

/**
 * Builds count results with ids from "0" and file names from 1, so results(2) gives video_1.mp4
 * and video_2.mp4. The default name also applies when the caller passes undefined, which Finished
 * relies on. The alt text is empty because the name stands beside the picture as text of its own.
 */
const results = (count: number, name = 'video_') =>
  Array.from({ length: count }, (_, index) => ({
    id: String(index),
    name: `${name}${index + 1}.mp4`,
    picture: <img src={sampleThumbnail(index)} alt="" className="size-full object-cover" />,
    onOpen() {},
    onReveal() {},
  }))

/**
 * A fixed square, so the states can be compared at one size and long lists have to fit into it.
 */
const Box = ({ children }: { children: ReactNode }) => (
  <Card className="h-[480px] w-[480px] gap-3 p-4">{children}</Card>
)

/**
 * The props are spread after isCancelling={false}, so a given value replaces it, and before total,
 * which stays 30. Percent is passed on as it is and not derived from done: 17 of 30 would be about
 * 57, yet the sample says 71.5. The label of the cancel button follows isCancelling.
 */
const Working = (props: { done: number; percent: number; isCancelling?: boolean }) => (
  <Box>
    <JobWorking
      isCancelling={false}
      {...props}
      total={30}
      unit="videos done"
      step="Preparing media… 7/12 clips"
      cancel={props.isCancelling ? 'Cancelling...' : 'Cancel Generation'}
      onCancel={() => {}}
    />
  </Box>
)

/**
 * Count sets both the title and the number of results, so the two agree. In the sample with a
 * failure it is 9, as the tenth video has no result and appears in the alert above.
 */
const Finished = ({ count, name }: { count: number; name?: string }) => (
  <JobFinished
    title={`${count} videos`}
    results={results(count, name)}
    labels={{ open: 'Play', reveal: 'Show in folder' }}
    next={<Button>Title the videos</Button>}
  />
)

/** What a workflow makes, from before to after. */
export const JobPage = () => (
  <Samples title="Job">
    <Sample title="Empty">
      <Box>
        <JobEmpty>Generated videos will show up here.</JobEmpty>
      </Box>
    </Sample>
    <Sample title="Working: begun, far on, being cancelled">
      <Working done={0} percent={4} />
      <Working done={17} percent={71.5} />
      <Working done={17} percent={71.5} isCancelling />
    </Sample>
    <Sample title="Finished: one, ten of which one failed, three hundred, long names">
      <Box>
        <Finished count={1} />
      </Box>
      <Box>
        <Alert variant="error">
          <TriangleAlert aria-hidden />
          <AlertTitle>1 of 10 videos failed</AlertTitle>
        </Alert>
        <Finished count={9} />
      </Box>
      <Box>
        <Finished count={300} />
      </Box>
      <Box>
        <Finished count={6} name={LONG_NAME} />
      </Box>
    </Sample>
  </Samples>
)
