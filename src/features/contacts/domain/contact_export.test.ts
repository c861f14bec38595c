import { crc32 } from 'node:zlib'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { buildContactsXlsx } from './contact_export'
import { Contact } from './contact_models'

const workbook = buildContactsXlsx([
  Contact.fromJson({
    first_name: '=1+1',
    phone: '09123456789',
    notes: 'a\f<b> & "😀"\n',
    property_categories: ['construction', 'villa_swap'],
    source: 'import',
    created_at: '2024-03-19T22:00:00Z',
  }),
])
const parts = unzipSync(workbook)

test('a contact is one row of texts, without characters that XML forbids, and with the local date', () => {
  const sheet = strFromU8(parts['xl/worksheets/sheet1.xml'] ?? new Uint8Array())
  const cells = sheet.matchAll(/<c r="[A-H]2" t="inlineStr" s="0"><is><t xml:space="preserve">(.*?)<\/t>/gs)
  expect(Array.from(cells, ([, text]) => text)).toEqual([
    '=1+1',
    '',
    '09123456789',
    'تعیین‌نشده',
    'مشارکت در ساخت، villa_swap',
    'a&lt;b&gt; &amp; "😀"\n',
    'ورود فایل',
    '۱۴۰۳/۰۱/۰۱',
  ])
})

test('the archive holds six uncompressed parts with their checksums, and nothing else', () => {
  const view = new DataView(workbook.buffer)
  let offset = 0
  for (const [name, data] of Object.entries(parts)) {
    expect(view.getUint32(offset + 14, true)).toBe(crc32(data))
    offset += 30 + name.length + data.length
  }
  const names = Object.keys(parts)
  expect([names.length, workbook.length]).toEqual([6, offset + 6 * 46 + names.join('').length + 22])
})
