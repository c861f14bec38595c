import type { AiTool } from '~/core/ai_tools/ai_tools_models'
import type { JsonObject } from '~/core/network/json'
import { clamp } from '~/core/utils/number'

export const PORTRAIT_KIND = 'ai_portrait'
export const MAX_BACKGROUND_LENGTH = 500
const MAX_REFERENCES = 4

/** How many reference photos the form takes. */
export const referenceLimit = (tool: AiTool | undefined): number =>
  clamp(tool?.maxReferenceImages ?? MAX_REFERENCES, 1, MAX_REFERENCES)

export function portraitRequest(
  references: readonly string[],
  background: string,
  useOnVideoCover: boolean,
): JsonObject {
  return {
    kind: PORTRAIT_KIND,
    reference_urls: [...references],
    background: background.trim(),
    use_on_video_cover: useOnVideoCover,
  }
}

export function portraitFieldErrors(references: readonly string[], background: string) {
  return { references: referencesError(references), background: backgroundError(background.trim()) }
}

export function portraitValidation(references: readonly string[], background: string): string | null {
  const errors = portraitFieldErrors(references, background)
  return errors.references ?? errors.background
}

function referencesError(references: readonly string[]) {
  if (references.length < 1 || references.length > MAX_REFERENCES) return 'بین یک تا چهار عکس انتخاب کنید.'
  return references.some(path => !path.startsWith('/') || path.startsWith('//')) ? 'عکس مرجع معتبر نیست.' : null
}

function backgroundError(background: string) {
  if (background === '') return 'پس‌زمینه را توضیح دهید.'
  return background.length > MAX_BACKGROUND_LENGTH ? 'توضیح پس‌زمینه حداکثر ۵۰۰ نویسه است.' : null
}
