import type { StoredScene, StoredTour } from '../tours/tour'
import { perAccount } from './account'
import { panoramaPath, photoPath } from './files'
import { seededListingsOf } from './listings'

const spot = (x: number, y: number, to: string, label = '') => ({ x, y, to, label })

function scene(id: string, label: string, photo_url: string, more: Partial<StoredScene>): StoredScene {
  return { id, photo_url, kind: 'photo', label, title: '', h_fov: 0, start_yaw: 0, hotspots: [], ...more }
}

/** The tours, newest first. Only the newest listing has tours: a long one with two panoramas, and a short one. */
export const toursOf = perAccount((account): StoredTour[] => {
  const [listing] = seededListingsOf(account)
  if (!listing) return []
  const shared = { listing_id: listing.id, contact_name: account.profile.full_name, contact_phone: account.mobile }
  const panorama = { kind: 'panorama', h_fov: 360 }
  const walk = [
    scene('s1', 'living', panoramaPath('living'), {
      ...panorama,
      hotspots: [spot(0.94, 0.53, 's2', 'اتاق خواب اصلی'), spot(0.53, 0.66, 's3', 'به آشپزخانه')],
    }),
    scene('s2', 'bedroom', panoramaPath('bedroom'), {
      ...panorama,
      title: 'اتاق خواب اصلی',
      hotspots: [spot(0.91, 0.55, 's1', 'بازگشت به پذیرایی')],
    }),
    scene('s3', 'kitchen', photoPath(3, 'kitchen'), { hotspots: [spot(0.5, 0.75, 's1')] }),
    scene('s4', 'facade', photoPath(3, 'facade'), { hotspots: [spot(0.5, 0.75, 's1', 'ورود به واحد')] }),
  ]
  const glance = [
    scene('s1', 'facade', photoPath(3, 'facade'), { hotspots: [spot(0.5, 0.75, 's2', 'ورود به واحد')] }),
    scene('s2', 'living', photoPath(3, 'living'), {}),
  ]
  return [
    {
      id: `${account.persona}-tour-2`,
      ...shared,
      title: 'بازدید ۳۶۰ درجهٔ همهٔ فضاها',
      start: 's1',
      scenes: walk,
    },
    { id: `${account.persona}-tour-1`, ...shared, title: 'نگاهی کوتاه به نما و پذیرایی', start: 's1', scenes: glance },
  ]
})
