import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { SharedRuns } from '@/core/util/sharedRuns';
import { stepAt } from '@/data/records/cards/card';
import type { StepType } from '@/data/records/cards/cardMaster';
import { progressCardFlow } from './steps';

const runs = new SharedRuns<void>();

async function progress(cardId: string): Promise<void> {
  const { cardRepository, eventEmitter } = getPartyServices();
  const flow = (await cardRepository.findById(cardId))?.flow;
  if (!flow) throw new Error('Card has no flow to progress');
  const next = progressCardFlow(flow);
  await cardRepository.update(cardId, { flow: next });
  const change = { cardId, previousStep: flow.steps?.[flow.at ?? 0], currentStep: stepAt(next) };
  eventEmitter.emit(Events.CARD_FLOW_PROGRESSED, change, 'flowHelpers');
}

/** Notes that the person has done a step. Asked again meanwhile, it is still the same step. */
export const progressCard = (cardId: string): Promise<void> => runs.run(cardId, () => progress(cardId));

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_FLOW_PROGRESSED]: { cardId: string; previousStep?: StepType; currentStep?: StepType };
  }
}
