/**
 * Signing in with a passkey, by the WebAuthn standard but for one thing: no signature is checked.
 * Passkeys belong to a host that vouches for the app, which this backend never is, so all that it
 * meets are played ones, without keys.
 */
import { buildSettings } from '@/core/settings/buildSettings';
import { getText, isObject, type PlainObject } from '@/core/util/objects';
import type { Call, Handlers, Peer } from '../call';
import { CHALLENGE_MS } from '../challenges';
import { ApiFailure } from '../http/failure';
import type { Row } from '../records';

const ALGORITHMS = [-7, -257];
const HOST = `app.${buildSettings.domain}`;

const ofAccount = (peer: Peer, accountId: string): Row[] =>
  peer.records
    .all('passkey')
    .map(({ row }) => row)
    .filter((row) => row.accountId === accountId && !row.deletedAt);

const descriptors = (passkeys: readonly Row[]) =>
  passkeys.map(({ id }) => ({ type: 'public-key', id, transports: ['internal'] }));

function ownAccount(call: Call): string {
  const { accountId } = call.requirePerson();
  if (call.text('userId') !== accountId) throw new ApiFailure(403, 'request_forbidden');
  return accountId;
}

/** What the authenticator says that it was asked. */
function clientData(response: PlainObject): PlainObject {
  try {
    const data: unknown = JSON.parse(
      Buffer.from(getText(response, 'response.clientDataJSON') ?? '', 'base64url').toString(),
    );
    return isObject(data) ? data : {};
  } catch {
    return {};
  }
}

interface Proof {
  response: PlainObject;
  type: 'webauthn.create' | 'webauthn.get';
  accountId: string;
  challengeId?: string;
}

/** Answers the passkey's id. An answer that another site has asked for is worth nothing here. */
function prove(peer: Peer, { response, type, ...proof }: Proof): string {
  const id = getText(response, 'id');
  const data = clientData(response);
  if (!id || data.type !== type || data.origin !== `https://${HOST}`) throw new ApiFailure(400, 'invalid_passkey');
  peer.challenges.redeem({ ...proof, challenge: String(data.challenge), answer: JSON.stringify(response) });
  return id;
}

function authenticate(call: Call, peer: Peer): object {
  const accountId = call.requiredText('userId');
  const response = call.record('assertionResponse');
  const challengeId = call.requiredText('challengeId');
  const id = prove(peer, { response, type: 'webauthn.get', accountId, challengeId });
  const passkey = ofAccount(peer, accountId).find((candidate) => candidate.id === id);
  const account = peer.records.find('account', accountId)?.row;
  const userHandle = getText(response, 'response.userHandle');
  const isOther = userHandle && Buffer.from(userHandle, 'base64url').toString() !== accountId;
  if (!passkey || !account || account.deletedAt || isOther) throw new ApiFailure(400, 'invalid_passkey');
  const personId = String(account.personId);
  const person = peer.records.find('person', personId)?.row;
  return { verified: true, token: peer.tokens.issue({ accountId, personId }), sync: person ? [person] : [] };
}

export const passkeyCalls: Handlers = {
  'Accounts.registerPasskeyInit': (call, peer) => {
    const accountId = ownAccount(call);
    const name = String(peer.records.find('account', accountId)?.row.mobile);
    const person = peer.records.find('person', call.requirePerson().personId)?.row;
    return {
      challenge: peer.challenges.issue(accountId).challenge,
      rp: { id: HOST, name: 'Orvik' },
      // Comes back as the user handle, by which a new phone learns whose passkey it holds.
      user: { id: Buffer.from(accountId).toString('base64url'), name, displayName: person?.fullName ?? name },
      pubKeyCredParams: ALGORITHMS.map((alg) => ({ type: 'public-key', alg })),
      timeout: CHALLENGE_MS,
      excludeCredentials: descriptors(ofAccount(peer, accountId)),
    };
  },

  'Accounts.registerPasskeyComplete': (call, peer) => {
    const accountId = ownAccount(call);
    const credentialId = prove(peer, {
      response: call.record('attestationResponse'),
      type: 'webauthn.create',
      accountId,
    });
    peer.records.put(
      { id: credentialId, _model: 'passkey', accountId, deletedAt: null },
      call.requirePerson().personId,
    );
    return { verified: true, credentialId };
  },

  'Accounts.authenticatePasskeyInit': (call, peer) => {
    const ids = Array.isArray(call.fields.userIds) ? call.fields.userIds.map(String) : [];
    const allowed = ids.flatMap((id) => ofAccount(peer, id));
    if (ids.length > 0 && allowed.length === 0) throw new ApiFailure(400, 'invalid_passkey');
    return { ...peer.challenges.issue(), allowCredentials: descriptors(allowed), timeout: CHALLENGE_MS };
  },

  'Accounts.authenticatePasskeyComplete': authenticate,

  'Accounts.listPasskeys': (call, peer) => ({ credentials: ofAccount(peer, ownAccount(call)) }),

  'Accounts.removePasskey': (call, peer) => {
    const accountId = ownAccount(call);
    const known = ofAccount(peer, accountId).find(({ id }) => id === call.text('credentialId'));
    if (known) peer.records.remove('passkey', known.id);
    return { success: true };
  },
};
