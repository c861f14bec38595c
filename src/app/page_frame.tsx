import { Component, type ReactNode } from 'react'
import { PageFailure } from './page_failure'

interface State {
  failure: { error: unknown } | null
}

/** Shows `PageFailure` in place of a page, sheet or dialog that fails while drawing. The others keep working. */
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
