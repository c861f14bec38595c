import { useEffect, useState } from 'react'
import { Emitter } from '~/platform/state/emitter'

const MAX_HOLDERS = 2

/** Lets only two previews hold a decoder at a time: a cheap phone has few, and the full-screen player needs one. */
class VideoThumbPool {
  readonly #holders = new Set<object>()
  readonly #releases = new Emitter()
  readonly subscribe = this.#releases.subscribe

  tryAcquire(holder: object): boolean {
    if (this.#holders.size < MAX_HOLDERS) this.#holders.add(holder)
    return this.#holders.has(holder)
  }

  release(holder: object): void {
    if (this.#holders.delete(holder)) this.#releases.emit()
  }
}

const pool = new VideoThumbPool()

/** Whether this preview may hold a decoder now. While it wants one and has none, it waits for the next free one. */
export function useThumbLease(isWanted: boolean): boolean {
  const [isLeased, setLeased] = useState(false)
  useEffect(() => {
    if (!isWanted) return
    const holder = {}
    const ask = () => setLeased(pool.tryAcquire(holder))
    const unsubscribe = pool.subscribe(ask)
    ask()
    return () => {
      unsubscribe()
      setLeased(false)
      pool.release(holder)
    }
  }, [isWanted])
  return isWanted && isLeased
}
