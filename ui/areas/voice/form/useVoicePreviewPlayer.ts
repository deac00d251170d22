import { playAddress, releaseFile, useSound } from '../../../media/useLocalAudio'

/** Plays a sample of a voice that the service has. */
export const useVoicePreviewPlayer = (previewUrl: string) =>
  useSound((end) => {
    const audio = playAddress(previewUrl, end)
    return () => releaseFile(audio)
  })
