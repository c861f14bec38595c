import { Emitter } from '~/platform/emitter'
import { provider } from '~/platform/providers/container'

/** Tells of a save that ended after its editor was left: the list that was read on leaving does not have it. */
export const lateSavesProvider = provider(() => new Emitter())
