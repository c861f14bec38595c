import { Component, type ReactNode } from 'react'
import { ZSpinner } from '~/design_system/states/z_spinner'
import { PageFailure } from './page_failure'

interface State {
  failure: { error: unknown } | null
}

/** Keeps a page, sheet or dialog that fails from taking the others with it. */
export class PageFrame extends Component<{ children: ReactNode }, State> {
  override state: State = { failure: null }

  static getDerivedStateFromError(error: unknown): State {
    return { failure: { error } }
  }

  override render() {
    const { failure } = this.state
    if (!failure) return this.props.children
    return <PageFailure error={failure.error} onRetry={() => this.setState({ failure: null })} />
  }
}

/** Shows while a page's code is fetched. Mostly that takes only a moment, and a spinner would flicker. */
export function PageLoading() {
  return (
    <div className="grid h-full place-items-center transition-opacity delay-500 duration-fade starting:opacity-0">
      <ZSpinner size={28} semanticLabel="در حال بارگذاری" />
    </div>
  )
}
