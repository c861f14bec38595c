import { useState } from 'react'
import { MediaUploadTile } from '~/core/media/media_upload_tile'

export function Section() {
  const [photo, setPhoto] = useState('')
  const [video, setVideo] = useState('')
  const photoTile = {
    kind: 'image',
    title: 'عکس پروفایل (اختیاری)',
    subtitle: 'JPG، PNG یا WebP',
    name: 'مریم احمدی',
    onChanged: setPhoto,
  } as const
  return (
    <>
      <MediaUploadTile {...photoTile} value={photo} />
      <MediaUploadTile
        kind="video"
        title="ویدیوی معرفی کوتاه (اختیاری)"
        subtitle="MP4 عمودی، حداکثر ۴۵ ثانیه"
        name=""
        value={video}
        onChanged={setVideo}
      />
      <MediaUploadTile {...photoTile} value="/video-library/sample-4.jpg" enabled={false} />
    </>
  )
}
