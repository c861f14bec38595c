import { ZSwitch } from '~/design_system/choices/z_switch'
import { ZListTile } from '~/design_system/content/z_list_tile'
import { ZSection } from '~/design_system/content/z_section'
import { useNavigator } from '~/platform/navigation/page'
import IconNote from '~icons/ic/outline-sticky-note-2'
import IconCheck from '~icons/ic/round-check-circle-outline'
import IconOpen from '~icons/ic/round-open-in-new'
import { sourceLink } from '../../domain/filing_links'
import { type FilingAd, marksOf } from '../../domain/filing_models'
import { NOTE_IS_PRIVATE, showNoteSheet } from '../sheets/note_sheet'
import { useAdActions } from '../state/use_ad'

export function PersonalSection({ ad }: { ad: FilingAd }) {
  const nav = useNavigator()
  const actions = useAdActions()
  const { reviewed, note } = marksOf(ad)
  return (
    <ZSection title="وضعیت من" padding="py-1">
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is its control */}
      <label className="block cursor-pointer">
        <ZListTile
          title="بررسی شده"
          icon={IconCheck}
          trailing={<ZSwitch value={reviewed} onChanged={() => actions.toggleReviewed(ad)} className="-my-1" />}
        />
      </label>
      <hr className="mx-4" />
      <ZListTile
        title={note ? 'یادداشت من' : 'افزودن یادداشت'}
        subtitle={note || NOTE_IS_PRIVATE}
        icon={IconNote}
        onTap={() => showNoteSheet(nav, ad.id)}
      />
      {sourceLink(ad.source, ad.sourceUrl) && (
        <>
          <hr className="mx-4" />
          <ZListTile
            title="مشاهدهٔ آگهی اصلی"
            icon={IconOpen}
            showChevron={false}
            onTap={() => actions.openOriginal(ad)}
          />
        </>
      )}
    </ZSection>
  )
}
