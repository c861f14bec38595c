import { entitlementsProvider } from '~/core/plan/entitlements'
import type { PostAiHost } from '../../workbench/workbench_controller'
import type { PostComposer } from './post_composer'

/** The open post as the AI sheet reads it, always as it is now. */
export function aiSheetData(composer: PostComposer): PostAiHost['data'] {
  return {
    get state() {
      const { form, isSaving, uploads } = composer.state
      return {
        ownerKey: composer.aiOwnerKey,
        title: form.title,
        caption: form.caption,
        media: form.media,
        editable: composer.isWritable && !isSaving && uploads.progress === null,
        tool: composer.request.tool,
      }
    },
    subscribe(listener) {
      const stops = [composer.subscribe(listener), composer.container.subscribe(entitlementsProvider, listener)]
      return () => {
        for (const stop of stops) stop()
      }
    },
  }
}
