import IconConstruction from '~icons/ic/round-construction'
import { ZEmptyState } from '../states/z_empty_state'
import { ZPageScaffold } from './z_page_scaffold'

/** The page of a feature that is not built yet. */
export function PlaceholderPage({ title, fallback }: { title: string; fallback?: string }) {
  return (
    <ZPageScaffold
      title={title}
      fallback={fallback}
      body={<ZEmptyState icon={IconConstruction} title="این بخش هنوز آماده نیست" message="در حال ساختن آن هستیم." />}
    />
  )
}
