/**
 * The server can move the account to another number while its answer is lost. Cards still have the old number then,
 * and follow once the person's record says the new one: at once, after a later synchronisation, or at the next start.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { hasPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getText, parseJson } from '@/core/util/objects';
import { getSyncEngine } from '@/remote/sync/models/models';
import { followProfile, readProfileValues } from '../profile/followingCards';

const log = logger('ChangeMobile');
const KEY = 'change';
const store = () => openStore(MMKV_INSTANCE_IDS.MOBILE_CHANGE);

interface Change {
  /** What the cards have. */
  readonly from: string;
  readonly to: string;
}

function readChange(): Change | null {
  const stored = parseJson(store().getString(KEY));
  const [from, to] = [getText(stored, 'from'), getText(stored, 'to')];
  return from && to ? { from, to } : null;
}

const currentNumber = (): string | undefined =>
  hasPartyServices() ? getText(readProfileValues(), 'mobile') : undefined;

/** To be called before the server is asked: the app can end before it answers. */
export function expectChange(to: string): void {
  const from = currentNumber();
  // Asked again, the record may have the new number already, and the cards not yet.
  if (from && readChange()?.to !== to) store().set(KEY, JSON.stringify({ from, to }));
}

async function moveCards(): Promise<number> {
  const change = readChange();
  if (!change || currentNumber() !== change.to) return 0;
  try {
    const { changed, total } = await followProfile({ ...readProfileValues(), mobile: change.from });
    // The change stays noted while cards are left that have not taken it over: they are tried again.
    if (changed === total) store().delete(KEY);
    return changed;
  } catch (cause) {
    log.warn('Cards keep the old number until another time', {}, cause);
    return 0;
  }
}

let moving: Promise<number> | null = null;

/** Once the record has the new number. Answers how many cards have taken it. */
export function finishChange(): Promise<number> {
  moving ??= moveCards().finally(() => {
    moving = null;
  });
  return moving;
}

/** Asks the server whether the change took place that it seemed to refuse. Null when it did not, or nobody knows. */
export async function finishUnheardChange(to: string): Promise<number | null> {
  if (readChange()?.to !== to) return null;
  const { success } = await getSyncEngine().sync('Person', { force: true });
  if (!success) return null;
  if (currentNumber() === to) return finishChange();
  store().delete(KEY);
  return null;
}

/** Returns the function that ends it. */
export function followUnheardChange(): () => void {
  void finishChange();
  return globalEventEmitter.on(Events.SYNC_MODEL_COMPLETED, ({ models }) => {
    if (models.includes('Person')) void finishChange();
  });
}
