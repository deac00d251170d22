import { execFileSync } from 'node:child_process'
import { open, readFile } from 'node:fs/promises'

const GAP = 2 * 2 ** 30

/**
 * A video of two seconds whose pictures lie behind two gigabytes of nothing. The gap takes no room
 * on the disk.
 */
export async function makeHugeVideo(path: string) {
  const source = ['-f', 'lavfi', '-i', 'testsrc2=s=90x160:r=30:d=2']
  execFileSync('ffmpeg', [
    '-v',
    'error',
    '-y',
    ...source,
    '-c:v',
    'libx264',
    '-pix_fmt',
    'yuv420p',
    path,
  ])
  const video = await readFile(path)

  // The index lists where each piece of video begins in the file; all of them move behind the gap.
  const index = video.indexOf('stco') + 8
  for (let entry = 0; entry < video.readUInt32BE(index); entry++) {
    const at = index + 4 + entry * 4
    video.writeUInt32BE(video.readUInt32BE(at) + GAP, at)
  }
  const firstBox = video.readUInt32BE(0)
  const gap = Buffer.alloc(8)
  gap.writeUInt32BE(GAP)
  gap.write('free', 4)

  const file = await open(path, 'w')
  await file.write(video.subarray(0, firstBox), 0, firstBox, 0)
  await file.write(gap, 0, 8, firstBox)
  await file.write(video.subarray(firstBox), 0, video.length - firstBox, firstBox + GAP)
  await file.close()
}
