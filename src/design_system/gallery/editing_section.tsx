import { useRef, useState } from 'react'
import { useNavigator } from '~/platform/navigation/page'
import { ZBackButton } from '../buttons/z_back_button'
import { ZButton } from '../buttons/z_button'
import { ZColorField } from '../fields/z_color_field'
import { usePinchDrag } from '../gestures/use_pinch_drag'
import { ZAlwaysDark } from '../theme/z_always_dark'

export function Section() {
  const nav = useNavigator()
  return (
    <>
      <Stage />
      <ZButton label="صفحهٔ همیشه تیره" variant="outline" onPressed={() => void nav.pushPage(DarkPage)} />
    </>
  )
}

function DarkPage() {
  return (
    <ZAlwaysDark className="h-full bg-background p-4">
      <ZBackButton />
      <Stage />
    </ZAlwaysDark>
  )
}

const AT_REST = { x: 0, y: 0, scale: 1 }

/** A square to drag and pinch. A tap puts it back. */
function Stage() {
  const [color, setColor] = useState('#2979FF')
  const [{ x, y, scale }, setPlace] = useState(AT_REST)
  const scaleAtStart = useRef(1)
  const gestures = usePinchDrag({
    onStart() {
      scaleAtStart.current = scale
    },
    onUpdate({ delta, scale: spread }) {
      setPlace(place => ({ x: place.x + delta.x, y: place.y + delta.y, scale: scaleAtStart.current * spread }))
    },
    onTap: () => setPlace(AT_REST),
  })
  return (
    <div>
      <div
        {...gestures}
        className="grid h-50 touch-none select-none place-items-center overflow-clip rounded-lg bg-muted"
      >
        <div className="size-16 rounded-md" style={{ background: color, translate: `${x}px ${y}px`, scale }} />
      </div>
      <ZColorField label="رنگ کادر" value={color} onChanged={setColor} />
    </div>
  )
}
