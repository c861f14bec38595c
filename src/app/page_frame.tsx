import { Component, type ReactNode } from 'react'
import { ZButton } from '~/design_system/z_button'

/** Keeps a page that loads or fails from taking the others with it. */
export class PageFrame extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children
    return (
      <div role="alert" className="grid h-full place-content-center gap-4">
        <p>این صفحه باز نشد.</p>
        <ZButton label="تلاش دوباره" onPressed={() => location.reload()} />
      </div>
    )
  }
}

/** Shows while a page's code is fetched. */
export function PageLoading() {
  return null
}
