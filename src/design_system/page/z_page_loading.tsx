import { ZSpinner } from '../states/z_spinner'

/** Shows while a page's code is fetched. Mostly that takes only a moment, and a spinner would flicker. */
export function ZPageLoading() {
  return (
    <div className="grid h-full place-items-center transition-opacity delay-500 duration-fade starting:opacity-0">
      <ZSpinner size={28} semanticLabel="در حال بارگذاری" />
    </div>
  )
}
