/** What the account itself is asked for. Each call goes out once: a second one would send a second code. */
import { toAppError } from '@/core/errors/appError';
import type { PlainObject } from '@/core/util/objects';
import type { RemoteBody, RemoteCallOptions } from '@/remote/api/types';
import { call, type RemoteService, renewToken } from '@/remote/service';
import { isVerdict } from '@/remote/verdict';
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

/** How the server speaks of an account that is gone. */
const GONE: ReadonlySet<unknown> = new Set([401, 404, 410]);
const saysGone = (cause: unknown): boolean => GONE.has(toAppError(cause).statusCode);

interface MobileChange {
  readonly mobile: string;
  readonly channel: VerificationChannel;
  readonly skipValidate: boolean;
  readonly locale: string;
}

export const createAccountOperationsProvider = (remote: Remote & Pick<RemoteService, 'renewToken'>) => ({
  changeMobile: (change: MobileChange, options?: RemoteCallOptions) =>
    ask(remote, 'changeMobile', { ...change }, options),
  verifyChangeMobile: (proof: { readonly mobile: string; readonly code: string }) =>
    ask(remote, 'verifyChangeMobile', proof),
  /** Fails only while there is an account: when the answer was lost, nobody gets a new token for one that is gone. */
  async deleteAccount(): Promise<void> {
    try {
      await ask(remote, 'delete', {});
    } catch (cause) {
      const isThere = () =>
        remote.renewToken().then(
          () => true,
          (refusal: unknown) => !saysGone(refusal),
        );
      if ((isVerdict(cause) && !saysGone(cause)) || (await isThere())) throw cause;
    }
  },
});

export const accountOperations = createAccountOperationsProvider({ call, renewToken });

/** Tells the server that the person has opened the app. */
export const createAppLaunchProvider = (remote: Remote) => ({
  launch: (payload: PlainObject, options: RemoteCallOptions = {}) => ask(remote, 'launch', payload, options),
});
