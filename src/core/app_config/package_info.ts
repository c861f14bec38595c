import { futureProvider } from '~/platform/providers/container'

export interface PackageInfo {
  readonly version: string
  readonly buildNumber: string
}

export const packageInfoProvider = futureProvider<PackageInfo>(() => ({
  version: import.meta.env.VITE_APP_VERSION,
  buildNumber: import.meta.env.VITE_APP_BUILD,
}))

/** The build number as the server takes it: 0 when it is no whole number. */
export function buildOf({ buildNumber }: PackageInfo): number {
  return /^\d+$/.test(buildNumber) ? Number(buildNumber) : 0
}
