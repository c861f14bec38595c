import { type ReactNode, useEffect, useRef, useState } from 'react'

/** A row that is built when it comes within a screen of the visible part, and then stays. Until then it is a gap. */
export function BuiltInSight({ isAtOnce, children }: { isAtOnce: boolean; children: ReactNode }) {
  const row = useRef<HTMLLIElement>(null)
  const [isBuilt, setBuilt] = useState(isAtOnce)
  if (isAtOnce && !isBuilt) setBuilt(true)

  useEffect(() => {
    if (isBuilt || !row.current) return
    const observer = new IntersectionObserver(
      entries => entries.some(entry => entry.isIntersecting) && setBuilt(true),
      {
        root: row.current.closest('.scroller'),
        rootMargin: '100% 0px',
      },
    )
    observer.observe(row.current)
    return () => observer.disconnect()
  }, [isBuilt])

  return (
    <li ref={row} className={isBuilt ? undefined : 'h-130'}>
      {isBuilt && children}
    </li>
  )
}
