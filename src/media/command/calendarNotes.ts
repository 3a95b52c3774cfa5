/** Which brand's actions have added an event to the phone's calendar: to others, the rest of it is none of their business. */
import type { CommandRun } from '@/actions/command/baseCommand';
import { type CommandData, textIn } from '@/actions/command/data';
import type { Subject } from '@/actions/command/verb';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

const notes = () => openStore(MMKV_INSTANCE_IDS.CALENDAR);

/** Of no program. */
const PERSON = 'person';

export function noteEvent(id: string, { command, context }: CommandRun): void {
  const masterId = command.context?.asker?.page ?? context.cardMaster?.id;
  if (masterId) notes().set(id, masterId);
}

/** How many a brand's actions and pages have added on this phone. */
export function countEvents(brand: string): number {
  const store = notes();
  return store.getAllKeys().filter((id) => store.getString(id) === brand).length;
}

/** Fails for a code or a link that names an event of the person's own. */
export async function brandOfEvent(data: CommandData, { admit }: CommandRun): Promise<Subject> {
  const masterId = notes().getString(textIn(data, 'id') ?? '');
  if (!masterId && !(await admit('brandItself'))) throw new Error('Codes and links reach no events of the person');
  return { masterId: masterId ?? PERSON };
}
