export interface AudioRecording {
  /** Frees the microphone at once, and gives what was recorded. */
  stop(): Promise<Blob>
}

export const microphone = {
  /** The web asks for the permission only by opening the device, so it is opened for a moment. */
  async ask(): Promise<boolean> {
    try {
      if ((await navigator.permissions.query({ name: 'microphone' })).state !== 'granted') close(await open())
      return true
    } catch (error) {
      // A missing or busy microphone is no refusal: `record` reports it.
      return error instanceof DOMException && ['NotFoundError', 'NotReadableError'].includes(error.name)
    }
  },

  async record(): Promise<AudioRecording> {
    const stream = await open()
    try {
      return recordFrom(stream)
    } catch (error) {
      close(stream)
      throw error
    }
  },
}

function recordFrom(stream: MediaStream): AudioRecording {
  const recorder = new MediaRecorder(stream)
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => chunks.push(data)
  // The recorder also stops by itself, when a call takes the microphone away.
  const recorded = new Promise<Blob>(resolve => {
    recorder.onstop = () => resolve(new Blob(chunks, { type: chunks[0]?.type ?? '' }))
  })
  recorder.start()
  return {
    stop() {
      recorder.stop()
      close(stream)
      return recorded
    },
  }
}

function open() {
  return navigator.mediaDevices.getUserMedia({ audio: true })
}

function close(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}
