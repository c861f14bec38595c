export { ShellOverlays } from './presentation/shell_overlays'
