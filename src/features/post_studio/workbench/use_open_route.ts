import { usePage } from '~/platform/navigation/page'

/** Closes the AI sheet, and opens a page over the composer, which keeps its post. */
export function useOpenRoute(): (location: string) => void {
  const { nav, pop } = usePage()
  return location => {
    pop()
    void nav.push(location)
  }
}
