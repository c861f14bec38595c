import type { Portrait } from '~/core/ai_tools/ai_tools_models'
import { formatJalaliLong } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'

export const PORTRAIT_TITLE = 'پرتره هوش مصنوعی'

export const portraitCaption = ({ background }: Pick<Portrait, 'background'>): string =>
  background.trim() || PORTRAIT_TITLE

export function portraitDate({ createdAt }: Pick<Portrait, 'createdAt'>): string | null {
  const date = tryParseIsoDate(createdAt)
  return date && formatJalaliLong(date)
}
