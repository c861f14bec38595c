import { unzipSync } from 'fflate'
import { expect, onTestFinished, test, vi } from 'vitest'
import { clipboard } from '~/platform/device/clipboard'
import { share } from '~/platform/device/share'
import { openComponent } from '~/testing/open_app'
import { shareFiles } from './share_files'
import { shareText } from './share_text'

const filesNamed = (...names: string[]) => names.map(name => new File([`bytes of ${name}`], name))
const refusal = (name: string) => new DOMException('', name)

/** A phone's share sheet, which headless Chromium lacks. */
function addShareSheet({ hasTap = true } = {}) {
  const sheet = vi.fn(async (_: ShareData) => {})
  Object.assign(navigator, { share: sheet, canShare: () => true })
  vi.spyOn(UserActivation.prototype, 'isActive', 'get').mockReturnValue(hasTap)
  onTestFinished(() => {
    for (const name of ['share', 'canShare']) Reflect.deleteProperty(navigator, name)
  })
  return sheet
}

async function open() {
  const saved = vi.spyOn(share, 'save').mockReturnValue()
  const copied = vi.spyOn(clipboard, 'writeText').mockResolvedValue()
  return { ...(await openComponent(() => null)), saved, copied }
}

test('files go to the share sheet, after one more tap when the first has expired', async () => {
  const { nav, screen, saved } = await open()
  const sheet = addShareSheet({ hasTap: false }).mockRejectedValueOnce(refusal('NotAllowedError'))
  const content = { files: filesNamed('01.jpg', '02.mp4'), text: 'کپشن', title: 'پست' }
  const outcome = shareFiles(nav, content)
  await screen.getByRole('button', { name: 'اشتراک‌گذاری' }).click()
  expect(await outcome).toBe('shared')
  expect(sheet).toHaveBeenLastCalledWith(content)

  sheet.mockRejectedValueOnce(refusal('AbortError'))
  expect(await shareFiles(nav, content)).toBe('dismissed')
  expect(saved).not.toHaveBeenCalled()
})

test('without a share sheet, files are saved as one archive and their text is copied', async () => {
  const { nav, screen, saved, copied } = await open()
  const content = { files: filesNamed('01.jpg', 'ویدیو.mov'), text: 'کپشن', archiveName: 'post.zip' }
  expect(await shareFiles(nav, content)).toBe('saved')
  const archive = saved.mock.lastCall?.[0] as File
  const entries = Object.entries(unzipSync(new Uint8Array(await archive.arrayBuffer())))
  expect([archive.name, ...entries.map(([name, bytes]) => `${name}: ${new TextDecoder().decode(bytes)}`)]).toEqual([
    'post.zip',
    '01.jpg: bytes of 01.jpg',
    'ویدیو.mov: bytes of ویدیو.mov',
  ])
  expect(copied).toHaveBeenCalledWith('کپشن')
  await expect.element(screen.getByText('ذخیره شد و متن کپی شد.')).toBeVisible()
})

test.each([
  ['a workbook', filesNamed('مخاطبان.xlsx'), 0],
  ['eleven photos', filesNamed(...Array.from({ length: 11 }, (_, n) => `${n}.jpg`)), 0],
  ['more than 50 MiB', [new File([new ArrayBuffer(50 * 1024 * 1024 + 1)], 'film.mp4')], 0],
  ['what the sheet refuses in spite of a tap', filesNamed('01.jpg'), 1],
])('the app saves %s without asking for another tap', async (_, files, tries) => {
  const { nav, saved } = await open()
  const sheet = addShareSheet().mockRejectedValue(refusal('NotAllowedError'))
  expect(await shareFiles(nav, { files })).toBe('saved')
  expect(sheet).toHaveBeenCalledTimes(tries)
  expect(saved.mock.lastCall?.[0].name).toBe(files.length > 1 ? 'zolvane.zip' : files[0]?.name)
})

test('a link is copied where it cannot be shared, and a refusal of both is a failure', async () => {
  const { screen, copied } = await open()
  const link = { text: 'https://zolvane.example/agent/maryam' }
  expect(await shareText(link)).toBe('copied')
  await expect.element(screen.getByText('لینک کپی شد.')).toBeVisible()
  copied.mockRejectedValue(refusal('NotAllowedError'))
  await expect(shareText(link)).rejects.toThrow('دستی کپی کنید')
  addShareSheet()
  expect(await shareText(link)).toBe('shared')
})
