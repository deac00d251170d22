/*
 * Holds the ready-made colour grades, which the look recipes also draw on.
 */
import type { ColorGrade } from '../../../../common/editor/looks'

/**
 * All four arguments are numbers, so the compiler can't notice two that are swapped; keep to the
 * order brightness, contrast, saturation, warmth.
 */
const grade = (
  brightness: number,
  contrast: number,
  saturation: number,
  warmth: number,
): ColorGrade => ({ brightness, contrast, saturation, warmth })

/** By the names that they have in the texts. */
export const COLOR_GRADE_PRESETS = {
  presetBright: grade(1.12, 1.06, 1.12, 0.05),
  presetVivid: grade(1.02, 1.12, 1.45, 0),
  presetPunch: grade(1, 1.35, 1.2, 0),
  presetWarm: grade(1.05, 1.05, 1.1, 0.45),
  presetCool: grade(1.02, 1.05, 1.05, -0.4),
  presetSoft: grade(1.06, 0.9, 0.85, 0.1),
  presetFaded: grade(1.08, 0.82, 0.8, 0.15),
  presetMono: grade(1.02, 1.08, 0, 0),
}
