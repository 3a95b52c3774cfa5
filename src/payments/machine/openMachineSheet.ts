import type { EventBus } from '@/core/events/bus';
import { showUndisturbed } from '../sheet/undisturbed';
import type { MachineHold } from './hold';
import { MachineContent } from './MachineContent';

/** Resolves once the sheet has closed, in whatever way. */
export const openMachineSheet = (
  hold: MachineHold,
  onTopUp: (() => void) | undefined,
  eventEmitter: EventBus,
): Promise<void> => {
  const disableBack = () => !hold.mayLeave;
  const { masterId } = hold.request;
  return showUndisturbed({ component: MachineContent, props: { hold, onTopUp }, disableBack, masterId }, eventEmitter);
};
