import { describe, expect, test } from 'vitest'
import { clipKeyframeTracks } from './animation_presets'
import { captionLineAt } from './captions'
import { frameSize } from './frame'
import { poseAt, valueAt } from './keyframes'
import { filterMatrix, neutralGrade } from './look'
import { projectProblems } from './project_problems'
import { speedAt } from './speed_curve'
import { clipLength, clipSourceAt, sequenceDuration, timelineStart } from './timeline'
import { type MainClip, newClip, projectKey, VideoProject } from './video_project'

const clip = (fields: Partial<MainClip> = {}) => newClip({ id: 'a', path: 'a.mp4', sourceEnd: 10, ...fields })
const curve = (...points: [number, number][]) => points.map(([at, speed]) => ({ at, speed }))

describe('the reader of stored projects', () => {
  test('gives missing keys their defaults, and tells a missing short side from null', () => {
    expect(VideoProject.fromJson({ later: 1 }).export).toEqual({ shortSide: 1440, fps: null, quality: 'standard' })
    expect(VideoProject.fromJson({ export: { shortSide: null } }).export.shortSide).toBeNull()
  })

  test.each([
    '[]',
    '{"version": 2}',
    '{"clips": {}}',
    '{"clips": [{"id": "a"}]}',
    '{"clips": [{"id": "a", "path": "a", "speed": "2"}]}',
    '{"clips": [{"id": "a", "path": "a", "sourceEnd": 1e999}]}',
    '{"clips": [{"id": "a", "path": "a", "tracks": {"x": [{"t": 0}]}}]}',
    '{"outputFormat": 3}',
  ])('refuses %s', text => expect(() => VideoProject.fromJson(JSON.parse(text))).toThrow(TypeError))

  test('equal projects have the same key, no matter in which order they were built', () => {
    const track = [{ t: 0, value: 0.5, easing: 'easeInOut' }] as const
    const keyOf = (tracks: MainClip['tracks']) =>
      projectKey({ ...VideoProject.fromJson({}), clips: [clip({ tracks })] })
    const key = keyOf({ x: track, opacity: track })
    expect(keyOf({ opacity: track, y: [], x: track })).toBe(key)
    expect(key).toContain('"x":[{"t":0,"value":0.5,"easing":"ease-in-out"}]')
  })
})

test('a transition takes at most half of the shorter clip, and the first clip has none', () => {
  const fade = { transition: 'fade', transitionDuration: 1 }
  const clips = [clip({ ...fade, speed: 2 }), clip(fade), clip({ ...fade, kind: 'image', duration: 0.4 })]
  expect([0, 1, 2].map(index => timelineStart(clips, index))).toEqual([0, 4, expect.closeTo(13.8)])
  expect(sequenceDuration(clips)).toBeCloseTo(14.2)
})

test('with a speed curve, each part of the source plays at the speed that the curve gives it', () => {
  expect(clipLength(clip({ speedPoints: curve([0, 0.5], [1, 2]) }))).toBeCloseTo(9.24)
  const speedPoints = curve([0, 2], [0.3, 2], [0.45, 0.25], [1, 4])
  const played = clip({ sourceStart: 2, speedPoints })
  for (let t = 0; t < clipLength(played) - 0.01; t += 0.1) {
    const at = clipSourceAt(played, t)
    expect((clipSourceAt(played, t + 1e-5) - at) / 1e-5).toBeCloseTo(speedAt(speedPoints, (at - 2) / 8), 3)
  }
  expect([-1, clipLength(played), 99].map(t => clipSourceAt(played, t))).toEqual([2, expect.closeTo(10), 10])
})

test.each([
  ['linear', 0.25],
  ['easeIn', 0.0625],
  ['easeOut', 0.4375],
  ['easeInOut', 0.125],
  ['backOut', 0.8174],
  ['bounce', 0.4727],
  ['elastic', 0.9337],
  ['hold', 0],
] as const)('the easing %s has come %d of the way after a quarter of the time', (easing, value) => {
  const track = [
    { t: 1, value: 0, easing },
    { t: 5, value: 1, easing },
  ]
  expect([0, 2, 5, 9].map(t => valueAt(track, 'x', t))).toEqual([0, expect.closeTo(value, 3), 1, 1])
})

test('older entrances and exits move a clip, except where it has keyframes of its own', () => {
  const tracks = clipKeyframeTracks(
    clip({ animationIn: 'zoom', animationOut: 'fade', tracks: { scale: [{ t: 0, value: 2, easing: 'linear' }] } }),
  )
  expect([0, 5, 10].map(t => poseAt(tracks, t))).toMatchObject([0, 1, 0].map(opacity => ({ opacity, scale: 2 })))
})

test.each([
  [{}, [200, 100, 50]],
  [{ preset: 'bw' }, [116, 116, 116]],
  [{ preset: 'bw', strength: 0, warmth: 1, brightness: 0.1 }, [251, 126, 50]],
])('the grade %j turns an orange pixel into %j', (fields, expected) => {
  const matrix = filterMatrix({ ...neutralGrade, ...fields })
  const channel = (row: number) =>
    [200, 100, 50, 0, 1].reduce((sum, value, at) => sum + value * (matrix[row * 5 + at] ?? 0), 0)
  expect([0, 1, 2].map(row => Math.round(channel(row) + 1e-6))).toEqual(expected)
})

test.each([
  ['landscape', 720, null, [1280, 720]],
  ['post', 1440, null, [1080, 1350]],
  ['story', 480, null, [480, 854]],
  ['original', null, { width: 641, height: 361 }, [640, 360]],
  ['original', 720, null, [720, 1280]],
  ['original', 1080, { width: 8000, height: 100 }, [2560, 32]],
  ['original', null, { width: 3000, height: 12000 }, [640, 2560]],
  ['original', null, { width: 8, height: 8 }, [16, 16]],
])('the format %s, capped at %s, with the first file %j, is %j', (outputFormat, shortSide, media, [width, height]) => {
  expect(frameSize(VideoProject.fromJson({ outputFormat, export: { shortSide } }), media)).toEqual({ width, height })
})

test('a caption line grows word by word, stays through a pause, and disappears at the end of its last word', () => {
  const words = [1, 2, 4].map(start => ({ id: `${start}`, start, end: start + 0.5 }))
  const { captions } = VideoProject.fromJson({ captions: { words, style: { wordsPerLine: 2 } } })
  const lines = [0, 1, 1.7, 2.2, 3, 4].map(t => captionLineAt(captions, t))
  expect(lines.map(line => line && [line.words.length, line.shownCount, line.activeIndex])).toEqual([
    null,
    [2, 1, 0],
    [2, 1, -1],
    [2, 2, 1],
    null,
    [1, 1, 0],
  ])
})

test.each<[string, object, string[]]>([
  ['a text past the end', { clips: [clip()], textClips: [{ id: 't', start: 20, end: 30 }] }, []],
  ['one file in eleven pieces', { clips: Array(11).fill(clip({ sourceEnd: 1 })) }, []],
  [
    'eleven files',
    { clips: [...'abcdefghijk'].map(path => clip({ path, sourceEnd: 1 })) },
    ['حداکثر ۱۰ ویدیو مجاز است.'],
  ],
  ['no clip', {}, ['دست‌کم یک ویدیو یا عکس اضافه کنید.']],
  ['a file without length', { clips: [clip({ sourceEnd: 0 })] }, [expect.stringContaining('معلوم نیست')]],
  [
    'too many seconds and a broken speed curve',
    { clips: [clip({ speedPoints: curve([0, 1], [0.9, 1]) }), clip({ speed: 0.25 })] },
    [
      'مدت ویدیو باید حداکثر ۴۵ ثانیه باشد؛ کلیپ‌ها را کوتاه کنید.',
      'منحنی سرعت باید از ابتدا تا انتهای کلیپ ادامه داشته باشد.',
    ],
  ],
])('a project with %s has the expected problems, if any', (_, project, problems) =>
  expect(projectProblems(VideoProject.fromJson(project))).toEqual(problems),
)
