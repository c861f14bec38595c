import { ZListTile, type ZListTileProps } from '~/design_system/content/z_list_tile'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { usePage } from '~/platform/navigation/page'

export function AdTitle({ title }: { title: string }) {
  return <ZWrittenLine text={title} className="mx-5 mb-2 line-clamp-2 text-muted-foreground" />
}

/** A row that closes its sheet and then acts, so that what it opens does not lie on the sheet. */
export function SheetAction({ run, ...tile }: ZListTileProps & { run: () => void }) {
  const { pop } = usePage()
  function closeAndRun() {
    pop()
    run()
  }
  return <ZListTile {...tile} onTap={closeAndRun} showChevron={false} />
}
