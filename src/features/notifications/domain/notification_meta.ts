import { toPersianDigits } from '~/core/utils/number'

export function unreadBadgeLabel(count: number): string {
  return toPersianDigits(count < 100 ? count : '99+')
}
