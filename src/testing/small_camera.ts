import { vi } from 'vitest'

const PICTURE = { width: 160, height: 90, frameRate: 5 }

/** The browser's own test camera at a size that costs little: at 720p, encoding it in software stalls a busy machine. */
export function withSmallCamera() {
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  return vi
    .spyOn(navigator.mediaDevices, 'getUserMedia')
    .mockImplementation(wanted => open({ ...wanted, video: { ...(wanted?.video as object), ...PICTURE } }))
}
