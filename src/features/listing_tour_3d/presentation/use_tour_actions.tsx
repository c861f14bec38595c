import { appEnvProvider } from '~/core/config/app_env'
import { shareLink } from '~/core/share/link_actions'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { showZMenuSheet } from '~/design_system/overlays/z_menu_sheet'
import { ZToast } from '~/design_system/overlays/z_toast'
import { showZPage } from '~/design_system/page/z_modal_page'
import type { Listing } from '~/features/listings/exports'
import { haptics } from '~/platform/device/haptics'
import { launcher } from '~/platform/device/launcher'
import { useNavigator } from '~/platform/navigation/page'
import { useContainer, useProvider } from '~/platform/providers/react'
import { useStore } from '~/platform/state/store'
import IconDelete from '~icons/ic/outline-delete'
import IconEdit from '~icons/ic/outline-edit'
import { canWriteToursProvider } from '../data/tour_access'
import { publicTourUrl } from '../data/tours_repository'
import { type ExistingTour, tourIsolate } from '../domain/tour_document'
import { TourEditorPage } from './editor/tour_editor_page'
import type { TourEditor } from './tour_editor'

/** What the tours screen does with the tours of one listing. `create` is null while no tour can be begun. */
export function useTourActions(editor: TourEditor, listing: Listing) {
  const nav = useNavigator()
  const container = useContainer()
  const canWrite = useProvider(canWriteToursProvider)
  const canBegin = useStore(editor, ({ isBusy, draft }) => !isBusy && !draft) && canWrite
  const urlOf = ({ id }: ExistingTour) => publicTourUrl(id, container.read(appEnvProvider).apiBaseUrl)

  function showError() {
    if (editor.state.error) ZToast.error(editor.state.error)
  }

  async function edit(tour?: ExistingTour) {
    if (editor.state.isBusy || editor.state.draft) return
    editor.select(listing)
    editor.begin(tour)
    if (!editor.state.draft) return showError()
    let isPageOpen = true
    // A notification can cover the page or take it away in the middle of a save, so the save itself tells how it ended.
    async function save(isInSight: () => boolean) {
      if (await editor.save()) ZToast.success('تور ذخیره شد.')
      else {
        if (!isInSight()) showError()
        if (!isPageOpen) editor.cancel()
      }
    }
    await showZPage(nav, () => <TourEditorPage editor={editor} onSave={save} />)
    isPageOpen = false
    editor.cancel()
  }

  async function remove(tour: ExistingTour) {
    const isConfirmed = await showZConfirm(nav, {
      icon: IconDelete,
      title: 'حذف تور',
      body: 'این تور برای همیشه حذف می‌شود و لینک عمومی آن دیگر باز نخواهد شد.',
      confirmLabel: 'حذف دائمی',
      destructive: true,
    })
    if (!isConfirmed || !container.read(canWriteToursProvider)) return
    editor.select(listing)
    if (!(await editor.delete(tour))) return showError()
    haptics.play('medium')
    ZToast.success('تور حذف شد.')
  }

  async function showMenu(tour: ExistingTour) {
    const choice = await showZMenuSheet(nav, {
      title: tourIsolate(tour.title),
      items: [
        { value: 'edit', label: 'ویرایش تور', icon: IconEdit, enabled: canBegin },
        { value: 'delete', label: 'حذف تور', icon: IconDelete, enabled: canBegin, destructive: true },
      ],
    })
    if (choice === 'edit') await edit(tour)
    if (choice === 'delete') await remove(tour)
  }

  return {
    canWrite,
    create: canBegin ? () => edit() : null,
    showMenu,
    open(tour: ExistingTour) {
      if (!launcher.open(urlOf(tour))) ZToast.error('باز کردن تور ممکن نشد؛ دوباره تلاش کنید.')
    },
    share(tour: ExistingTour) {
      void shareLink(urlOf(tour), { title: tour.title })
    },
  }
}
