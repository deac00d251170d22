import type { Language } from '../../i18n/i18n'

/** Drawn, since many systems have no picture for the characters of flags. */
export const LanguageFlag = ({ code }: { code: Language }) => (
  <svg aria-hidden="true" viewBox="0 0 30 20" className="h-10 w-15 rounded-sm">
    {code === 'vi' ? <Vietnam /> : <UnitedStates />}
  </svg>
)

const Vietnam = () => (
  <>
    <path fill="#da251d" d="M0 0h30v20H0z" />
    <path
      fill="#ff0"
      d="M15 4l1.35 4.15h4.36l-3.53 2.56 1.35 4.15L15 12.29l-3.53 2.57 1.35-4.15-3.53-2.56h4.36z"
    />
  </>
)

const UnitedStates = () => (
  <>
    <path fill="#b22234" d="M0 0h30v20H0z" />
    <path
      stroke="#fff"
      strokeWidth={20 / 13}
      d={[3, 7, 11, 15, 19, 23].map((line) => `M0 ${(line * 10) / 13}h30`).join('')}
    />
    <path fill="#3c3b6e" d={`M0 0h12v${140 / 13}H0z`} />
    {/* Rows of six stars and of five in turn; at this size they are dots. */}
    <path
      stroke="#fff"
      strokeLinecap="round"
      strokeWidth="0.9"
      d={Array.from({ length: 9 }, (_, row) =>
        Array.from({ length: 6 - (row % 2) }, (_, star) => {
          const x = 1 + 2 * star + (row % 2)
          return `M${x} ${((row + 1) * 14) / 13}h0`
        }).join(''),
      ).join('')}
    />
  </>
)
