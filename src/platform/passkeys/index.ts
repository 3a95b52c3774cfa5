import { create, get, isSupported } from 'react-native-passkeys';
import { PasskeyFailure, PasskeyFault, toPasskeyFailure } from './failure';
import type { Passkeys } from './types';

async function ask<Answer>(isCreation: boolean, sheet: () => Promise<Answer | null>): Promise<Answer> {
  let answer: Answer | null;
  try {
    answer = await sheet();
  } catch (cause) {
    throw toPasskeyFailure(cause, isCreation);
  }
  // Without an activity to show it on there is no sheet, and nothing to answer.
  if (!answer) throw new PasskeyFailure(PasskeyFault.INTERRUPTED, 'No sheet was shown');
  return answer;
}

export const passkeys: Passkeys = {
  isSupported,
  create: (request) => ask(true, () => create(request)),
  get: (question) => ask(false, () => get(question)),
};
