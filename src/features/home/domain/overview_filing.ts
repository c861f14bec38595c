import * as json from '~/core/network/json'
import { HOUR_MS } from '~/core/utils/durations'
import { tryParseIsoDate } from '~/core/utils/iso_date'

const MAX_LATEST = 3
export const ADS_PAGE_SIZE = 100

const FilingAreaItem = json.camelModel({ cityId: json.text.or(''), neighborhoodId: json.text.or('') })
export const FilingAreaState = json.camelModel({ areas: json.list(FilingAreaItem).or([]) })

export const FilingOverviewAd = json.camelModel({
  id: json.text,
  title: json.text.or(''),
  neighborhood: json.text.or(''),
  firstSeenAt: json.text.or(''),
  priceText: json.text.or(''),
})
export type FilingOverviewAd = json.Type<typeof FilingOverviewAd>

export interface FilingSummary {
  total: number
  unreviewed: number
  /** The ads of the first page that arrived in the last 24 hours. */
  fresh: number
  /** The page was full of fresh ads, so there may be more. */
  freshAtLeast: boolean
  /** Newest first. Their times can all be read. */
  latest: FilingOverviewAd[]
}

export type FilingOverview = { hasAreas: false } | { hasAreas: true; summary: FilingSummary }

export function buildFilingSummary(
  ads: readonly FilingOverviewAd[],
  total: number,
  unreviewed: number,
  nowMs: number,
): FilingSummary {
  const arrivals = ads.flatMap(ad => {
    const time = tryParseIsoDate(ad.firstSeenAt)
    return time ? [{ ad, timeMs: time.getTime() }] : []
  })
  // An hour ahead still counts: the phone's clock may be slow.
  const fresh = arrivals.filter(({ timeMs }) => timeMs >= nowMs - 24 * HOUR_MS && timeMs <= nowMs + HOUR_MS).length
  const newest = arrivals.sort((a, b) => b.timeMs - a.timeMs).slice(0, MAX_LATEST)
  return {
    total,
    unreviewed,
    fresh,
    freshAtLeast: ads.length >= ADS_PAGE_SIZE && fresh === ads.length,
    latest: newest.map(({ ad }) => ad),
  }
}
