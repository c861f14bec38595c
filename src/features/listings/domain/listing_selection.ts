import { errorMessage, InDoubt } from '~/core/network/api_error'
import { toPersianDigits } from '~/core/utils/number'

export function listingSelectionState(selected: ReadonlySet<string>, shown: readonly string[]) {
  const count = shown.filter(id => selected.has(id)).length
  if (count === 0) return 'none'
  return count === shown.length ? 'all' : 'some'
}

export function toggleAllListings(selected: ReadonlySet<string>, shown: readonly string[]): Set<string> {
  const isAll = listingSelectionState(selected, shown) === 'all'
  return new Set(isAll ? [...selected].filter(id => !shown.includes(id)) : [...selected, ...shown])
}

export class ListingDeleteResult {
  readonly deletedIds: string[] = []
  readonly failedIds: string[] = []
  firstError: unknown

  get summary(): string {
    const deleted = `${toPersianDigits(this.deletedIds.length)} فایل حذف شد`
    const count = toPersianDigits(this.failedIds.length)
    const failed = this.firstError instanceof InDoubt ? `حذف ${count} فایل تأیید نشد.` : `حذف ${count} فایل ناموفق بود.`
    if (this.failedIds.length === 0) return `${deleted}.`
    return this.deletedIds.length === 0 ? failed : `${deleted}؛ ${failed}`
  }

  get failureMessage(): string {
    return this.firstError === undefined ? this.summary : `${this.summary} ${errorMessage(this.firstError)}`
  }
}

/** Deletes one after another; a failure is counted and does not stop the rest. */
export async function runListingBulkDelete(ids: readonly string[], deleteOne: (id: string) => Promise<void>) {
  const result = new ListingDeleteResult()
  for (const id of ids) {
    try {
      await deleteOne(id)
      result.deletedIds.push(id)
    } catch (error) {
      result.failedIds.push(id)
      result.firstError ??= error
    }
  }
  return result
}
