import { useEffect, useRef, useState } from 'react'
import IconImage from '~icons/ic/outline-image'

const DECODED_WIDTH_PX = 120

/** A picked photo in a 40 px square. It is decoded small: an `<img>` would keep all its megapixels in memory. */
export function ZFileThumbnail({ file }: { file: Blob }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const [unreadable, setUnreadable] = useState<Blob>()
  useEffect(() => {
    let isCurrent = true
    createImageBitmap(file, { resizeWidth: DECODED_WIDTH_PX }).then(
      bitmap => {
        if (!isCurrent || !canvas.current) return bitmap.close()
        Object.assign(canvas.current, { width: bitmap.width, height: bitmap.height })
        canvas.current.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap)
      },
      () => isCurrent && setUnreadable(file),
    )
    return () => {
      isCurrent = false
    }
  }, [file])
  if (unreadable === file) return <IconImage className="m-2 size-6 shrink-0 text-muted-foreground" />
  return <canvas ref={canvas} className="size-10 shrink-0 rounded-xs object-cover" />
}
