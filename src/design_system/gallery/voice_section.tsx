import { useState } from 'react'
import { SttVoiceInput } from '~/core/stt/stt_voice_input'
import { ZTextField } from '../fields/z_text_field'

const LABEL = 'نتیجه تماس'

export function Section() {
  const [text, setText] = useState('')
  const append = (transcript: string) => setText(before => `${before}\n${transcript}`.trim())
  return (
    <>
      <ZTextField label={LABEL} kind="multiline" value={text} onChanged={setText} />
      <SttVoiceInput label={LABEL} onText={append} />
      <SttVoiceInput label={LABEL} onText={append} enabled={false} />
    </>
  )
}
