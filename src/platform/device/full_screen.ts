// A browser may refuse either step, and a laptop cannot be turned: the page then shows as it is.

export const fullScreen = {
  /** Hides the system's bars and turns the screen, until the returned function is called. Call it inside the tap. */
  enterLandscape(): () => void {
    const entered = (async () => {
      await document.documentElement.requestFullscreen({ navigationUI: 'hide' })
      await screen.orientation.lock?.('landscape')
    })().catch(() => {})
    return () => {
      entered
        .then(() => {
          screen.orientation.unlock?.()
        })
        .finally(() => document.fullscreenElement && document.exitFullscreen())
        .catch(() => {})
    }
  },

  /** Android's back ends full screen and never reaches the app. */
  onEnded(listener: () => void): () => void {
    const report = () => document.fullscreenElement === null && listener()
    document.addEventListener('fullscreenchange', report)
    return () => document.removeEventListener('fullscreenchange', report)
  },
}
