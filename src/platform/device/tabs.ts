/** This tab, by the moment at which its page began. */
export const thisTab = performance.timeOrigin

const lockOf = (tab: number) => `tab ${tab}`
let locksAtStart: readonly unknown[] = []

/** Makes this tab known to those that open later, once at start-up. Without https there are no locks. */
export async function joinTabs(): Promise<void> {
  const { locks } = navigator as { locks?: LockManager }
  void locks?.request(lockOf(thisTab), () => new Promise(() => {}))
  locksAtStart = (await locks?.query())?.held?.map(({ name }) => name) ?? []
}

/** Whether that page was gone when this one began. */
export const hasEnded = (tab: number): boolean => tab < thisTab && !locksAtStart.includes(lockOf(tab))
