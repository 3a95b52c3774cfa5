/** Straight to the phone's sheet, with the app's own choices where the caller has none. Failures stay the phone's. */
import { bufferToBase64url } from '@/core/util/base64url';
import { passkeys } from '@/platform/passkeys';
import type { Assertion, PasskeyCreation, Requirement } from '@/platform/passkeys/types';
import { formatCredentials, getPasskeyConfig } from './config';

/** ES256 and RS256, which all phones know one of. */
const ALGORITHMS = [-7, -257].map((alg) => ({ type: 'public-key', alg }) as const);

interface Question {
  /** As the server writes it, or its bytes. */
  readonly challenge: string | Uint8Array;
  readonly rpId?: string;
  readonly timeout?: number;
}

interface RegistrationOptions extends Question {
  readonly rpName?: string;
  readonly user: PasskeyCreation['user'];
  readonly pubKeyCredParams?: PasskeyCreation['pubKeyCredParams'];
  readonly excludeCredentials?: readonly unknown[];
  readonly authenticatorSelection?: Partial<PasskeyCreation['authenticatorSelection']>;
}

interface AuthenticationOptions extends Question {
  readonly allowCredentials?: readonly unknown[];
  readonly userVerification?: Requirement;
}

function withDefaults({ challenge, rpId, timeout }: Question) {
  const config = getPasskeyConfig();
  return {
    config,
    rpId: rpId ?? config.rpId,
    challenge: typeof challenge === 'string' ? challenge : bufferToBase64url(challenge),
    timeout: timeout ?? config.defaultTimeout,
  };
}

export function registerPasskey({ user, pubKeyCredParams, excludeCredentials, ...options }: RegistrationOptions) {
  const { config, rpId, ...question } = withDefaults(options);
  return passkeys.create({
    ...question,
    rp: { id: rpId, name: options.rpName ?? config.rpName },
    user,
    pubKeyCredParams: pubKeyCredParams ?? ALGORITHMS,
    excludeCredentials: formatCredentials(excludeCredentials),
    authenticatorSelection: { ...config.authenticatorSelection, ...options.authenticatorSelection },
  });
}

export async function authenticatePasskey(options: AuthenticationOptions): Promise<Assertion> {
  const { config, ...question } = withDefaults(options);
  const assertion = await passkeys.get({
    ...question,
    allowCredentials: formatCredentials(options.allowCredentials),
    userVerification: options.userVerification ?? config.authenticatorSelection.userVerification,
  });
  return { ...assertion, rawId: assertion.rawId ?? assertion.id };
}
