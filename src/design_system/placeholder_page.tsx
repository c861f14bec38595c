/** The page of a feature that is not built yet. */
export function PlaceholderPage({ title }: { title: string; fallback?: string }) {
  return <h1 className="p-4 text-title-large">{title}</h1>
}
