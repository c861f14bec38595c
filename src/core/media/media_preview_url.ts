/** The full address of a file on the API's server; null for anything but a path that begins with one "/". */
export function mediaPreviewUrl(path: string | null | undefined, apiBaseUrl: string): string | null {
  if (!path?.startsWith('/') || path.startsWith('//')) return null
  // Joined as texts: `new URL(path, base)` would read "/\host/x" as another host.
  return new URL(apiBaseUrl).origin + path
}
