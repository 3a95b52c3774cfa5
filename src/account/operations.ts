/** What the account itself is asked for. Each call goes out once: a second one would send a second code. */
import { toAppError } from '@/core/errors/appError';
import type { PlainObject } from '@/core/util/objects';
import type { RemoteBody, RemoteCallOptions } from '@/remote/api/types';
import { call, type RemoteService } from '@/remote/service';
import type { VerificationChannel } from './oneTimeCode';

type Remote = Pick<RemoteService, 'call'>;

async function ask(
  remote: Remote,
  name: 'changeMobile' | 'verifyChangeMobile' | 'delete' | 'launch',
  body: RemoteBody,
  options?: RemoteCallOptions,
): Promise<unknown> {
  try {
    return await remote.call('Accounts', name, body, options);
  } catch (cause) {
    throw toAppError(cause);
  }
}

interface MobileChange {
  readonly mobile: string;
  readonly channel: VerificationChannel;
  readonly skipValidate: boolean;
  readonly locale: string;
}

export const createAccountOperationsProvider = (remote: Remote) => ({
  changeMobile: (change: MobileChange, options?: RemoteCallOptions) =>
    ask(remote, 'changeMobile', { ...change }, options),
  verifyChangeMobile: (proof: { readonly mobile: string; readonly code: string }) =>
    ask(remote, 'verifyChangeMobile', proof),
  async deleteAccount(): Promise<void> {
    await ask(remote, 'delete', {});
  },
});

export const accountOperations = createAccountOperationsProvider({ call });

/** Tells the server that the person has opened the app. */
export const createAppLaunchProvider = (remote: Remote) => ({
  launch: (payload: PlainObject, options: RemoteCallOptions = {}) => ask(remote, 'launch', payload, options),
});
