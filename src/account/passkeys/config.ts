/** What all passkeys of the app have in common, and how the server's lists of them are read. */
import { buildSettings } from '@/core/settings/buildSettings';
import { bufferToBase64url } from '@/core/util/base64url';
import { getText, objectsIn } from '@/core/util/objects';
import type { CredentialDescriptor, PasskeyCreation } from '@/platform/passkeys/types';

export interface PasskeyConfig {
  /** The host that vouches for the app: passkeys belong to it. */
  readonly rpId: string;
  readonly rpName: string;
  readonly authenticatorSelection: PasskeyCreation['authenticatorSelection'];
  readonly validTransports: readonly string[];
  /** Milliseconds that a person has, unless the server says otherwise. */
  readonly defaultTimeout: number;
}

/** Of the product as a whole. Its app has a host of its own. */
export const passkeyConfig: PasskeyConfig = {
  rpId: buildSettings.domain,
  rpName: 'Orvik',
  authenticatorSelection: {
    authenticatorAttachment: 'platform',
    residentKey: 'required',
    userVerification: 'preferred',
  },
  validTransports: ['internal'],
  defaultTimeout: 60_000,
};

export const getPasskeyConfig = (): PasskeyConfig => ({ ...passkeyConfig, rpId: `app.${buildSettings.domain}` });

/** Only this phone's own authenticator is asked. */
export function getValidTransports(transports: unknown): string[] {
  const { validTransports } = getPasskeyConfig();
  return Array.isArray(transports) ? transports.filter((name) => validTransports.includes(name)) : [];
}

export const formatCredentials = (descriptors: unknown): CredentialDescriptor[] =>
  objectsIn(descriptors).flatMap((descriptor) => {
    const id = descriptor.id instanceof Uint8Array ? bufferToBase64url(descriptor.id) : getText(descriptor, 'id');
    return id ? [{ type: 'public-key', id, transports: getValidTransports(descriptor.transports) }] : [];
  });
