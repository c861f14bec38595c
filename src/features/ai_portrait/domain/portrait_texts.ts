import { formatJalaliLong } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import type { Portrait } from './portrait_models'

export const PORTRAIT_TITLE = 'پرتره هوش مصنوعی'

export const portraitCaption = ({ background }: Pick<Portrait, 'background'>): string =>
  background.trim() || PORTRAIT_TITLE

export function portraitDate({ createdAt }: Pick<Portrait, 'createdAt'>): string | null {
  const date = tryParseIsoDate(createdAt)
  return date && formatJalaliLong(date)
}
