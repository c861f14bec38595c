import { ZSliderRow, type ZSliderRowProps } from '~/design_system/choices/z_slider_row'
import type { EditorController } from '../../../model/editor_controller'
import type { EditorDoc } from '../../../model/editor_doc'

interface LiveSliderProps extends Omit<ZSliderRowProps, 'onChanged' | 'onChangeEnd'> {
  editor: EditorController
  edit: (doc: EditorDoc, value: number) => EditorDoc
}

/** The document follows the finger, and the whole drag is one undo step. */
export function LiveSlider({ editor, edit, ...row }: LiveSliderProps) {
  return (
    <ZSliderRow
      {...row}
      onChanged={value => editor.live(edit(editor.doc, value))}
      onChangeEnd={() => editor.settle()}
    />
  )
}
