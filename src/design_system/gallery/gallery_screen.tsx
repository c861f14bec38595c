import type { ComponentType } from 'react'
import { usePage } from '~/platform/navigation/page'

const sections = import.meta.glob<{ Section: ComponentType }>('./*_section.tsx', { eager: true })

/** Every component in every state, for development only. "/gallery?only=buttons" shows `buttons_section.tsx` alone. */
export function GalleryScreen() {
  const only = usePage().query.get('only')
  return (
    <main className="scroller flex h-full flex-col gap-8 p-4">
      {Object.entries(sections).map(([file, { Section }]) => {
        const name = file.replace(/^\.\/|_section\.tsx$/g, '')
        return (
          (!only || only === name) && (
            <section key={name} className="flex flex-col gap-3">
              <h2 dir="ltr" className="text-label-small">
                {name}
              </h2>
              <Section />
            </section>
          )
        )
      })}
    </main>
  )
}
