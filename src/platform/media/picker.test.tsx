import { expect, test } from 'vitest'
import { pickNext } from '~/testing/pick_file'
import { picker } from './picker'

test('gives every picked file, and ends its wait when the camera is cancelled', async () => {
  const chooser = pickNext([new File(['a'], 'a.csv'), new File(['b'], 'b.csv')])
  const picked = await picker.pickFiles({ accept: ['.csv', 'text/csv'], multiple: true })
  expect(picked.map(({ name }) => name)).toEqual(['a.csv', 'b.csv'])
  expect(await chooser).toMatchObject({ accept: '.csv,text/csv', multiple: true, isConnected: false })

  const camera = pickNext(null)
  expect(await picker.pickFiles({ accept: 'image/*', camera: 'front' })).toEqual([])
  expect((await camera).getAttribute('capture')).toBe('user')
})
