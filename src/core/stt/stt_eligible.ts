import { deviceMemory } from '~/platform/device/device_memory'
import { provider } from '~/platform/providers/container'
import { entitlementsProvider, featureOf } from '../plan/entitlements'
import { zolvaneSttProvider } from './zolvane_stt'

const MIN_RAM_BYTES = 2.5 * 2 ** 30

export interface SttDevice {
  readonly totalRamBytes: number
  readonly supported: boolean
  readonly modelDir: string
}

export const sttDeviceProvider = provider<SttDevice>(ref => ({
  totalRamBytes: deviceMemory.totalBytes(),
  supported: ref.watch(zolvaneSttProvider).supported && 'storage' in navigator && 'MediaRecorder' in globalThis,
  modelDir: 'stt',
}))

/** Whether this device and this account get voice notes. */
export const sttEligibleProvider = provider(ref => {
  const { supported, totalRamBytes } = ref.watch(sttDeviceProvider)
  if (!supported || totalRamBytes < MIN_RAM_BYTES) return false
  return featureOf(ref.watch(entitlementsProvider).value, 'callAssistant')?.allowed ?? false
})
