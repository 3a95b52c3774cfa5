/**
 * An authenticator that is played: a browser's own would want the real host. It keeps passkeys as
 * a phone does, outside the app, so they outlive its data. In a page a sheet asks for consent; in
 * Node it is given, unless a test says otherwise.
 */
import { inBrowser } from '../host';
import { openKeyValueStore } from '../keyValue/index.web';
import { onReset } from '../standIns/resets';
import { PasskeyFailure, PasskeyFault } from './failure';
import type { Passkeys } from './types';

interface StoredPasskey {
  readonly id: string;
  readonly rpId: string;
  /** The user handle. */
  readonly userId: string;
  readonly name: string;
}

type PasskeyAnswer = 'consent' | 'cancel' | 'timeout';

const store = openKeyValueStore('authenticator');
const KEY = 'passkeys';
/** Nobody checks what a played authenticator signs. */
const NOTHING_SIGNED = 'AA';

let isSupported = true;
let answer: PasskeyAnswer = 'consent';

const stored = (): StoredPasskey[] => JSON.parse(store.getString(KEY) ?? '[]');
const keep = (passkeys: readonly StoredPasskey[]): void => store.set(KEY, JSON.stringify(passkeys));

const toBase64url = (text: string): string =>
  btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '');

const clientData = (type: string, challenge: string, host: string): string =>
  toBase64url(JSON.stringify({ type, challenge, origin: `https://${host}` }));

/** The browser's own question, as the phone's sheet lies over everything: also over a splash, where the app draws none. */
function askInPage(title: string, message: string, timeout: number): PasskeyAnswer {
  const start = Date.now();
  const isWanted = window.confirm(`${title}\n${message}`);
  if (Date.now() - start > timeout) return 'timeout';
  return isWanted ? 'consent' : 'cancel';
}

function requireConsent(title: string, message: string, timeout: number): void {
  const given = inBrowser ? askInPage(title, message, timeout) : answer;
  if (given === 'cancel') throw new PasskeyFailure(PasskeyFault.CANCELLED, 'The person closed the sheet');
  if (given === 'timeout') throw new PasskeyFailure(PasskeyFault.TIMED_OUT, 'Nobody answered the sheet');
}

export const passkeys: Passkeys = {
  isSupported: () => isSupported,

  async create({ challenge, rp, user, timeout, excludeCredentials }) {
    if (stored().some(({ id }) => excludeCredentials.some((known) => known.id === id))) {
      throw new PasskeyFailure(PasskeyFault.REQUEST_FAILED, 'This phone has a passkey of the account');
    }
    requireConsent('Create a passkey?', `${rp.name}\n${user.displayName}`, timeout);
    const id = toBase64url(`${user.id} ${challenge}`).slice(-22);
    // One for each person and host, as phones do it.
    const others = stored().filter(({ rpId, userId }) => rpId !== rp.id || userId !== user.id);
    keep([...others, { id, rpId: rp.id, userId: user.id, name: user.displayName }]);
    const clientDataJSON = clientData('webauthn.create', challenge, rp.id);
    return { id, rawId: id, type: 'public-key', response: { clientDataJSON, attestationObject: NOTHING_SIGNED } };
  },

  async get({ challenge, rpId, timeout, allowCredentials }) {
    const isAllowed = ({ id }: StoredPasskey) =>
      allowCredentials.length === 0 || allowCredentials.some((known) => known.id === id);
    const passkey = stored()
      .filter((candidate) => candidate.rpId === rpId && isAllowed(candidate))
      .at(-1);
    if (!passkey) throw new PasskeyFailure(PasskeyFault.NO_CREDENTIALS, 'No passkey for this host');
    requireConsent('Sign in with your passkey?', passkey.name, timeout);
    const response = {
      clientDataJSON: clientData('webauthn.get', challenge, rpId),
      authenticatorData: NOTHING_SIGNED,
      signature: NOTHING_SIGNED,
      userHandle: passkey.userId,
    };
    return { id: passkey.id, rawId: passkey.id, type: 'public-key', response };
  },
};

export const passkeyControls = {
  /** What the sheet gets for an answer from now on. */
  answerPasskeySheet(given: PasskeyAnswer): void {
    answer = given;
  },
  supportPasskeys(supported: boolean): void {
    isSupported = supported;
  },
  /** As a person does in the phone's settings; the app and the server are not told. */
  removePasskeys: (): void => store.clearAll(),
};

onReset(() => {
  isSupported = true;
  answer = 'consent';
});
