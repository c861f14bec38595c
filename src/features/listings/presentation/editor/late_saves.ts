import { provider } from '~/platform/providers/container'
import { Emitter } from '~/platform/state/emitter'

/** Tells of a save that ended after its editor was left: the list that was read on leaving does not have it. */
export const lateSavesProvider = provider(() => new Emitter())
