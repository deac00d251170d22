import { useEffect } from 'react'
import type { VideoWork } from '../work/videoWork'

/**
 * Clips may have changed in other tools, and while the user was in another program. A drive that was away
 * may be back, too.
 */
export function useFileChecks({ mediaPoolRef, batchRef }: VideoWork) {
  useEffect(() => {
    function check() {
      mediaPoolRef.send({ type: 'CHECK_FILES' })
      if (batchRef.getSnapshot().context.estimateFailed) batchRef.send({ type: 'ESTIMATE_MAX' })
    }
    check()
    addEventListener('focus', check)
    return () => removeEventListener('focus', check)
  }, [mediaPoolRef, batchRef])
}
