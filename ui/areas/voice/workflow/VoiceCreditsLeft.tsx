import { Trans } from 'react-i18next'
import { isUnlimited } from '../../../kit/format'

/** What the user may still have read. Nothing while nobody knows, or where there is no limit. */
export const VoiceCreditsLeft = ({ balance }: { balance: number | null }) =>
  balance !== null &&
  !isUnlimited(balance) && (
    <p className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
      (
      <Trans
        i18nKey="voiceWorkflow.creditsLeft"
        count={balance}
        components={{ num: <strong className="text-foreground" /> }}
      />
      )
    </p>
  )
