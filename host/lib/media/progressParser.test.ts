/*
 * Feeds blocks of FFmpeg's progress output line by line to one parser, and checks the record that
 * each `progress` line brings out.
 */
import { expect, test } from 'vitest'
import { ProgressParser } from './progressParser'

/**
 * The huge negative time is held at 0 percent, and a line without "=" changes nothing. Against a
 * total of 10 seconds, 2.5 give 25 percent, and 12 would give 120 but are capped at 100.
 */
const blocks = [
  'frame=1\nfps=0.00\nout_time_us=N/A\nout_time=N/A\nspeed=N/A\nprogress=continue',
  'fps=29.97\nout_time_us=-9223372036854775807\nprogress=continue',
  'out_time_us=2500000\r\nout_time=00:00:02.500000\r\nspeed= 1.5x\r\nprogress=continue',
  'no key\nout_time_us=12000000\nprogress=end',
]

function records(totalUs: number | null) {
  const parser = new ProgressParser()
  return blocks.flatMap((block) =>
    block.split('\n').flatMap((line) => parser.feedLine(line, 'task', totalUs) ?? []),
  )
}

test('sends a record a block, and carries over what a block leaves out', () => {
  const time = '00:00:02.500000'
  expect(records(10_000_000)).toEqual([
    { task_id: 'task', percent: 0, fps: 0, speed: 'N/A', time_elapsed: 'N/A' },
    { task_id: 'task', percent: 0, fps: 29.97, speed: 'N/A', time_elapsed: 'N/A' },
    { task_id: 'task', percent: 25, fps: 29.97, speed: '1.5x', time_elapsed: time },
    { task_id: 'task', percent: 100, fps: 29.97, speed: '1.5x', time_elapsed: time },
  ])
})

// Without its own case, a total of 0 would make the third block's division Infinity, which the cap
// turns into 100 percent.
test.each([null, 0])('stays at 0 percent for a total of %s', (totalUs) => {
  expect(records(totalUs).map(({ percent }) => percent)).toEqual([0, 0, 0, 0])
})
