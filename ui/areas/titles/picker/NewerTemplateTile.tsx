/*
 * Draws a bordered box with the reason, in Vietnamese or English, where the preview would be, and
 * the design's name and note below it, so that the design stays listed though it can't be chosen.
 */
import { useTexts } from '../../../i18n/useTexts'
import { TileName } from './TemplateTile'

const TEXTS = {
  vi: {
    why: 'Mẫu này được lưu bằng phiên bản mới hơn của ứng dụng. Hãy cập nhật ứng dụng để dùng mẫu.',
  },
  en: {
    why: 'This template was saved with a newer version of the app. Update the app to use it.',
  },
}

/** Stands for a design that this version would draw wrongly. */
export const NewerTemplateTile = (props: { name: string; note?: string }) => (
  <div className="grid grid-cols-1 content-start justify-items-center gap-1.5 p-1.5">
    <p className="flex h-48 w-27 items-center rounded-md text-pretty border p-2 text-xs">
      {useTexts(TEXTS).why}
    </p>
    <TileName {...props} />
  </div>
)
