import { type ComponentType, useEffect, useState } from 'react'

/** A part of the app could not be fetched: there is no connection, or a release has replaced it. */
export class ChunkError extends Error {
  override name = 'ChunkError'
}

/**
 * A component whose code is fetched when it is first shown; a failure goes to the nearest error boundary.
 * React's `lazy` would do, but Suspense holds back what has arrived for up to 300 ms.
 */
export function onDemand<P extends object>(
  load: () => Promise<ComponentType<P>>,
  Waiting: ComponentType = () => null,
): ComponentType<P> {
  let Loaded: ComponentType<P> | undefined
  return function OnDemand(props) {
    const [outcome, setOutcome] = useState<{ error?: ChunkError } | undefined>(Loaded && {})
    useEffect(() => {
      if (outcome) return
      load().then(
        component => {
          Loaded = component
          setOutcome({})
        },
        cause => setOutcome({ error: new ChunkError('A part of the app did not load', { cause }) }),
      )
    }, [outcome])
    if (outcome?.error) throw outcome.error
    return outcome && Loaded ? <Loaded {...props} /> : <Waiting />
  }
}
