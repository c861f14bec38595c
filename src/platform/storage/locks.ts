/** Runs `work` while no other tab of the app runs work of that name. Without https there are no locks: it just runs. */
export async function withLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = globalThis.navigator?.locks
  return locks ? await locks.request(name, work) : work()
}
