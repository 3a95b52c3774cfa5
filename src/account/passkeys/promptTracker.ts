/** Invites people to make a passkey, but not again and again. */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getField, isObject, parseJson } from '@/core/util/objects';

interface PasskeyPromptState {
  /** The person wants none. */
  readonly dismissed: boolean;
  readonly lastPromptAt: number | null;
  readonly promptCount: number;
}

const MOST_PROMPTS = 3;
const DAY_MS = 24 * 60 * 60 * 1000;

const keyOf = (accountId: string): string => `passkey-prompt:${accountId}`;
const store = () => openStore(MMKV_INSTANCE_IDS.PASSKEY_PROMPTS);

function getState(accountId: string): PasskeyPromptState {
  const stored = parseJson(store().getString(keyOf(accountId)));
  return {
    dismissed: isObject(stored) && stored.dismissed === true,
    lastPromptAt: getField(stored, 'lastPromptAt', 'number') ?? null,
    promptCount: getField(stored, 'promptCount', 'number') ?? 0,
  };
}

const change = (accountId: string, changes: Partial<PasskeyPromptState>): void =>
  store().set(keyOf(accountId), JSON.stringify({ ...getState(accountId), ...changes }));

export const PasskeyPromptTracker = {
  getState,

  shouldShowPrompt(accountId: string): boolean {
    const { dismissed, lastPromptAt, promptCount } = getState(accountId);
    if (dismissed || promptCount >= MOST_PROMPTS) return false;
    return lastPromptAt === null || Date.now() - lastPromptAt >= DAY_MS;
  },

  recordPrompt: (accountId: string): void =>
    change(accountId, { lastPromptAt: Date.now(), promptCount: getState(accountId).promptCount + 1 }),

  markDismissed: (accountId: string): void => change(accountId, { dismissed: true }),

  reset: (accountId: string): void => store().delete(keyOf(accountId)),
};
