import { type ComponentType, useEffect, useState } from 'react'

const PROBE_MS = 8000

/** A part of the app could not be fetched. */
export class ChunkError extends Error {
  override name = 'ChunkError'
  /** The server answers and the part still fails, so trying again is of no use. Otherwise there is no connection. */
  readonly needsReload: boolean

  constructor(needsReload: boolean, cause: unknown) {
    super('A part of the app did not load', { cause })
    this.needsReload = needsReload
  }
}

type OnDemand<P> = ComponentType<P> & {
  /** Fetches the code ahead of its use. Should that fail, showing the component tries again and says so. */
  prepare(): Promise<void>
}

/**
 * A component whose code is fetched when it is first shown; a failure goes to the nearest error boundary.
 * React's `lazy` would do, but Suspense holds back what has arrived for up to 300 ms.
 */
export function onDemand<P extends object>(
  load: () => Promise<ComponentType<P>>,
  Waiting: ComponentType = () => null,
): OnDemand<P> {
  let Loaded: ComponentType<P> | undefined
  async function prepare() {
    Loaded = await load().catch(() => Loaded)
  }
  function OnDemand(props: P) {
    const [outcome, setOutcome] = useState<{ error?: ChunkError } | undefined>(Loaded && {})
    useEffect(() => {
      if (outcome) return
      loadChunk(load).then(
        component => {
          Loaded = component
          setOutcome({})
        },
        error => setOutcome({ error }),
      )
    }, [outcome])
    if (outcome?.error) throw outcome.error
    return outcome && Loaded ? <Loaded {...props} /> : <Waiting />
  }
  return Object.assign(OnDemand, { prepare })
}

/**
 * Chromium 156 fetches a failed module anew at the next `import()`. What fails twice although the server answers was
 * replaced by a release, or an older browser remembers its failure: only a reload helps with either.
 */
async function loadChunk<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load()
  } catch (cause) {
    if (!(await isServerThere())) throw new ChunkError(false, cause)
    return load().catch(cause => Promise.reject(new ChunkError(true, cause)))
  }
}

/** With HEAD, which the service worker never answers from its store. */
function isServerThere(): Promise<boolean> {
  return fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PROBE_MS) }).then(
    reply => reply.status < 500,
    () => false,
  )
}
