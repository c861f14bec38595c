import { api, ok } from '../api'
import type { Demo } from '../demo'
import { type Release, releaseOf } from '../seeds/app_config'

export const appConfigRoutes = api().get('/app/config', c => {
  const { latestVersion, minSupportedVersion, updateUrl, message } = releaseOf(c.env)
  const isOlderThan = (version: string) =>
    (c.req.query('version') ?? '').localeCompare(version, 'en', { numeric: true }) < 0
  return ok(c, {
    min_supported_version: minSupportedVersion,
    latest_version: latestVersion,
    force_update: isOlderThan(minSupportedVersion),
    update_available: isOlderThan(latestVersion),
    update_url: updateUrl,
    message_fa: message,
  })
})

export const appConfigSwitches = {
  /** A newer `latestVersion` offers an update; a newer `minSupportedVersion` forces it. */
  announceRelease(demo: Demo, release: Partial<Release>): void {
    Object.assign(releaseOf(demo), release)
  },
}
