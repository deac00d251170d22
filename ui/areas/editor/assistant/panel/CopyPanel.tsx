import { useAtom } from '@xstate/store-react'
import { PenLine, Sparkles } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AI_COPY_KINDS } from '../../../../../common/assistant'
import { Button } from '../../../../kit/controls/Button'
import { CopyButton } from '../../../../kit/controls/CopyButton'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import { Textarea } from '../../../../kit/controls/Textarea'
import { useWork } from '../../../../project/work'
import { editorWork } from '../../work/editorWork'
import { AiCard, AskButton, Problem } from './AiCard'

/** Writes texts that go with the video. */
export function CopyPanel() {
  const { t } = useTranslation()
  const { copy } = useWork(editorWork).assistant
  const kind = useAtom(copy.kind)
  const prompt = useAtom(copy.prompt)
  const result = useAtom(copy.result)
  const problem = useAtom(copy.problem)
  const isWriting = useAtom(copy.isWriting)
  return (
    <AiCard icon={PenLine} title={t('videoEditor.aiPanel.generate')}>
      <PresetToggleGroup
        aria-label={t('videoEditor.aiPanel.generate')}
        className="grid w-full grid-cols-2"
        value={kind}
        presets={AI_COPY_KINDS.map((value) => ({
          value,
          label: t(`videoEditor.aiPanel.${value}`),
        }))}
        onSelect={(chosen) => copy.kind.set(chosen)}
      />
      <Textarea
        aria-label={t('videoEditor.aiPanel.promptPlaceholder')}
        placeholder={t('videoEditor.aiPanel.promptPlaceholder')}
        value={prompt}
        onChange={({ target }) => copy.prompt.set(target.value)}
      />
      <AskButton
        icon={Sparkles}
        isBusy={isWriting}
        disabled={prompt.trim() === ''}
        onAsk={copy.write}
        onCancel={copy.cancel}
      >
        {t('videoEditor.aiPanel.generate')}
      </AskButton>
      {problem && <Problem>{problem}</Problem>}
      {result && (
        <>
          <Textarea
            aria-label={t(`videoEditor.aiPanel.${kind}`)}
            value={result}
            onChange={({ target }) => copy.result.set(target.value)}
          />
          <div className="grid grid-cols-2 gap-2">
            <Button disabled={result.trim() === ''} onClick={copy.insert}>
              {t('videoEditor.aiPanel.insert')}
            </Button>
            <CopyButton
              variant="outline"
              className="sm:h-8"
              text={result}
              label={t('videoEditor.aiPanel.copy')}
            />
          </div>
        </>
      )}
    </AiCard>
  )
}
