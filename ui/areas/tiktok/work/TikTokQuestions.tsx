import { DueVideos } from './DueVideos'
import { ReplaceQuestion } from './ReplaceQuestion'

/** What the user is told of and asked about videos for TikTok, whatever screen they are on. */
export const TikTokQuestions = () => (
  <>
    <DueVideos />
    <ReplaceQuestion />
  </>
)
