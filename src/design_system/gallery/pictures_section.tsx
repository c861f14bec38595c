import { ZNetworkImage } from '../content/z_network_image'

const PHOTO = '/icon_192.png'
const MISSING = '/media/missing.jpg'
const BOX = 'h-20 rounded-sm'

export function Section() {
  return (
    <div className="grid grid-cols-3 gap-2">
      <ZNetworkImage url={PHOTO} placeholder="skeleton" className={BOX} />
      <ZNetworkImage url={PHOTO} fit="contain" placeholder="icon" className={BOX} />
      <ZNetworkImage url={null} className={BOX} />
      <ZNetworkImage url={MISSING} className={BOX} />
      <ZNetworkImage url={MISSING} label="نمای ساختمان" retries className={BOX} />
    </div>
  )
}
