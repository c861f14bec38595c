import { toIranMobile } from '~/core/utils/mobile'
import type { PhoneBookEntry } from '~/platform/device/phone_book'

export interface DeviceRow {
  readonly name: string
  readonly phone: string
}

export interface PreparedDeviceContacts {
  /** Each mobile number once, in its national form. */
  readonly rows: readonly DeviceRow[]
  readonly duplicates: number
  readonly invalid: readonly DeviceRow[]
}

export function prepareDeviceContacts(contacts: readonly PhoneBookEntry[]): PreparedDeviceContacts {
  const rows = new Map<string, DeviceRow>()
  const invalid: DeviceRow[] = []
  let duplicates = 0
  for (const { names, phones } of contacts) {
    const name = names.map(candidate => candidate.trim()).find(Boolean) ?? ''
    for (const phone of phones.map(written => written.trim()).filter(Boolean)) {
      const mobile = toIranMobile(phone)
      if (mobile === null) invalid.push({ name, phone })
      else if (rows.has(mobile)) duplicates++
      else rows.set(mobile, { name, phone: mobile })
    }
  }
  return { rows: [...rows.values()], duplicates, invalid }
}

export function contactRowsToCsv(rows: readonly DeviceRow[]): string {
  const lines = rows.map(({ name, phone }) => `${csvCell(name)},,${csvCell(phone)}\r\n`)
  return `نام,نام خانوادگی,شماره همراه\r\n${lines.join('')}`
}

function csvCell(value: string): string {
  const line = value.replace(/[\r\n]/g, ' ').trim()
  return /[,"،]/.test(line) ? `"${line.replaceAll('"', '""')}"` : line
}
