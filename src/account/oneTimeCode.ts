/** Asking for a one-time code by phone, and proving that it arrived. */
import { toAppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import { getCountry, getLanguage } from '@/core/locale/locale';
import { sendWithinLimit } from '@/core/phone/attempts';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { withPatience } from '@/remote/api/patience';
import { isWorthRetrying, RetryPresets } from '@/remote/api/retry';
import type { RetryPolicy } from '@/remote/api/types';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { RemoteService } from '@/remote/service';

export const VerificationChannel = { SMS: 'sms', WHATSAPP: 'whatsapp', VOICE: 'voice' } as const;
export type VerificationChannel = (typeof VerificationChannel)[keyof typeof VerificationChannel];

export const isVerificationChannel = (value: unknown): value is VerificationChannel =>
  Object.values(VerificationChannel).some((channel) => channel === value);

/** Known from the number to the server, and so not sent. */
export const VerificationPurpose = {
  REGISTER: 'register',
  PASSWORD_RESET: 'password_reset',
  MOBILE_CHANGE: 'mobile_change',
} as const;
export type VerificationPurpose = (typeof VerificationPurpose)[keyof typeof VerificationPurpose];

export interface CodeOptions {
  /** Over the app's own language and country. */
  readonly locale?: { readonly languages?: readonly string[]; readonly country?: string };
  /** Lets the server take a number that looks like none. */
  readonly skipValidate?: boolean;
}

interface CodeRequest {
  readonly mobile: string;
  readonly channel?: VerificationChannel;
  readonly purpose?: VerificationPurpose;
  readonly options?: CodeOptions;
}

export interface CodeRequestAnswer {
  readonly verifyToken?: string;
  /** The one that the server used, which can be another than the person wanted. */
  readonly channel?: string;
}

export interface CodeAnswer {
  readonly token?: string;
  /** "login" for somebody who has been here before. */
  readonly flow?: string;
  /** The rows that came along; they are stored already. */
  readonly sync: readonly PlainObject[];
}

/** Somebody watches the button: a stumble is made good, a server that is slow or asks for time is not waited out. */
const WHILE_WATCHED: RetryPolicy = {
  ...RetryPresets.DEFAULT,
  shouldRetry: (error, attempt) =>
    error.code !== NETWORK.NETWORK_TIMEOUT &&
    error.details.retryAfterMs === undefined &&
    isWorthRetrying(RetryPresets.DEFAULT, error, attempt),
};

export const createRemoteServiceAuthProvider = ({ call }: Pick<RemoteService, 'call'>) => ({
  /** One press is one code, however often the request must be repeated: each new code makes the last one void. */
  async requestVerificationCode({ mobile, channel, options }: CodeRequest): Promise<CodeRequestAnswer> {
    const locale = { languages: [getLanguage()], country: getCountry(), ...options?.locale };
    // Somebody who is offline learns it at once, not after some tries.
    const retry = NetworkMonitor.isNetworkAvailable() && WHILE_WATCHED;
    try {
      const reply = await sendWithinLimit(mobile, () =>
        call(
          'Accounts',
          'otp',
          { profile: { mobile }, options: { ...options, locale, channel: channel ?? VerificationChannel.SMS } },
          { forceSignatureAuth: true, retry },
        ),
      );
      return { verifyToken: getText(reply, 'verifyToken'), channel: getText(reply, 'channel') };
    } catch (cause) {
      throw toAppError(cause);
    }
  },

  /** Sent once: a code that has arrived is used up, whether or not its answer comes back. */
  async verifyCode(proof: { readonly verifyToken: string; readonly code: string }): Promise<CodeAnswer> {
    try {
      const reply = await withPatience((signal) =>
        call('Accounts', 'otpVerify', proof, { forceSignatureAuth: true, signal }),
      );
      const rows = getField(reply, 'sync', 'list') ?? [];
      return { token: getText(reply, 'token'), flow: getText(reply, 'flow'), sync: rows.filter(isObject) };
    } catch (cause) {
      throw toAppError(cause);
    }
  },
});
