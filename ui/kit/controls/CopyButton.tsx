/*
 * Copies a text to the clipboard and shows a tick for two seconds. The labelled button and the
 * bare icon share one hook, which brings the handler, the icon and whether there is anything to
 * copy.
 */
import { Check, Copy } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { labelFor } from '../format'
import { Button, type ButtonProps } from './Button'
import { IconAction } from './IconAction'
import { SteadyLabel } from './SteadyLabel'

const CONFIRMED_MS = 2000

function useCopying(text: string) {
  const [isCopied, setCopied] = useState(false)
  useEffect(() => {
    // Only a change of the state starts the timer: copying again while the tick is shown doesn't
    // prolong it.
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), CONFIRMED_MS)
    // Also stops the timer when the button is removed in the meantime.
    return () => clearTimeout(timer)
  }, [isCopied])
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(text)
      // Waits for the write, so a refused one is logged and shows no tick.
      setCopied(true)
    } catch (error) {
      console.error(`[copy] failed: ${error}`)
    }
  }
  return { disabled: !text, onClick: copy, isCopied, icon: isCopied ? <Check /> : <Copy /> }
}

interface CopyButtonProps extends Pick<ButtonProps, 'variant' | 'className'> {
  /** What goes to the clipboard. */
  text: string
  label?: string
  copiedLabel?: string
  /** Tells it from others in a list. */
  name?: string
}

export function CopyButton(props: CopyButtonProps) {
  const { t } = useTranslation()
  const {
    text,
    label = t('account.copy'),
    copiedLabel = t('account.copied'),
    name,
    ...look
  } = props
  // Takes out what is no attribute of a button, as the rest is spread onto it.
  const { isCopied, icon, ...button } = useCopying(text)
  const said = isCopied ? copiedLabel : label
  return (
    <Button size="sm" aria-label={labelFor(said, name)} {...look} {...button}>
      <SteadyLabel icon={icon} others={[label, copiedLabel]}>
        {said}
      </SteadyLabel>
    </Button>
  )
}

/** The same as an icon alone. */
export function CopyAction({ text, label }: { text: string; label: string }) {
  const { isCopied: _, icon, ...button } = useCopying(text)
  return (
    <IconAction label={label} {...button}>
      {icon}
    </IconAction>
  )
}
