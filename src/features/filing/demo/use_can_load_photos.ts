import { useSyncExternalStore } from 'react'

/** A photo that has failed stays away, so the demo asks for none before the worker that draws them is in control. */
export const useCanLoadPhotos: () => boolean =
  import.meta.env.MODE === 'demo' && import.meta.env.PROD && 'serviceWorker' in navigator
    ? () => useSyncExternalStore(onControl, isControlled)
    : () => true

const isControlled = () => navigator.serviceWorker.controller !== null

function onControl(listener: () => void) {
  const { serviceWorker } = navigator
  // A forced reload passes the worker by.
  if (!isControlled()) void serviceWorker.ready.then(({ active }) => active?.postMessage({ type: 'claim' }))
  serviceWorker.addEventListener('controllerchange', listener)
  return () => serviceWorker.removeEventListener('controllerchange', listener)
}
