// A ZIP archive without compression and without time stamps: the same entries always give the same bytes.

type Field = readonly [bytes: 2 | 4, value: number]

const VERSION = 20

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? (crc >>> 1) ^ 0xedb88320 : crc >>> 1
  return crc
})

/** `entries` maps each name to its text, in the archive's order. */
export function storedZip(entries: Record<string, string>): Uint8Array<ArrayBuffer> {
  const encoder = new TextEncoder()
  const files: Uint8Array[] = []
  const directory: Uint8Array[] = []
  for (const [path, text] of Object.entries(entries)) {
    const [name, data] = [encoder.encode(path), encoder.encode(text)]
    // Version needed; flags, method, time and date; checksum; both sizes; the lengths of the name and the extra field.
    const entry = pack(
      [2, VERSION],
      [4, 0],
      [4, 0],
      [4, crc32(data)],
      [4, data.length],
      [4, data.length],
      [2, name.length],
      [2, 0],
    )
    // The comment's length, disk, both kinds of attributes, and where the entry begins.
    const place = pack([2, 0], [2, 0], [2, 0], [4, 0], [4, sizeOf(files)])
    directory.push(pack([4, 0x02014b50], [2, VERSION]), entry, place, name)
    files.push(pack([4, 0x04034b50]), entry, name, data)
  }
  const count = Object.keys(entries).length
  const end = pack([4, 0x06054b50], [4, 0], [2, count], [2, count], [4, sizeOf(directory)], [4, sizeOf(files)], [2, 0])
  return join([...files, ...directory, end])
}

const sizeOf = (chunks: readonly Uint8Array[]) => chunks.reduce((sum, chunk) => sum + chunk.length, 0)

/** Little-endian. */
function pack(...fields: Field[]): Uint8Array {
  return Uint8Array.from(
    fields.flatMap(([bytes, value]) => Array.from({ length: bytes }, (_, at) => value >>> (8 * at))),
  )
}

function join(chunks: readonly Uint8Array[]) {
  const whole = new Uint8Array(sizeOf(chunks))
  let offset = 0
  for (const chunk of chunks) {
    whole.set(chunk, offset)
    offset += chunk.length
  }
  return whole
}

function crc32(data: Uint8Array): number {
  let crc = -1
  for (let at = 0; at < data.length; at++) crc = (CRC_TABLE[(crc ^ (data[at] ?? 0)) & 0xff] ?? 0) ^ (crc >>> 8)
  return ~crc >>> 0
}
