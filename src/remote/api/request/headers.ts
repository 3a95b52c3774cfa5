/**
 * The headers that tell the backend who calls, from where and when. They are made anew for every
 * try, so that each carries its own date, trace and signature, and the token of that moment.
 */
import { AppError, Source } from '@/core/errors/appError';
import { messageOf } from '@/core/errors/caught';
import { NETWORK } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS, DEFAULT_TENANT } from '@/core/settings/baseSettings';
import { buildSettings } from '@/core/settings/buildSettings';
import { textToBase64 } from '@/core/util/base64url';
import { randomHexId } from '@/core/util/ids';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { getInstallationContext, type InstallationContext } from '@/settings/installation/context';
import type { RemoteCallOptions, RemoteRequest } from '../types';
import { encodeJWT, generateAccountSignature } from './signing';

const ADDRESS_FIELDS = ['house', 'street', 'city', 'state', 'district', 'postCode', 'country'] as const;

type AddressFacts = Partial<Record<(typeof ADDRESS_FIELDS)[number] | 'placeName', string | null>>;

interface LocationFacts {
  position?: { lat: number; lng: number } | null;
  address?: AddressFacts | null;
  /** Stores near the position. */
  places?: readonly unknown[] | null;
}

/** What the headers want to know of the phone's position; answered from memory, without waiting. */
export interface RequestLocation {
  getLocationContext(): LocationFacts | null;
  /** The address in one line each. */
  resolveAddress(address: AddressFacts): { international: string; short: string };
}

const log = logger('ContextInjector');

export const getOriginHeader = (): string => `https://app.${buildSettings.domain}`;

export const generateTraceId = (): string => `Root=1-${Math.round(Date.now() / 1000).toString(16)}-${randomHexId(24)}`;

/** A request that cannot be signed counts as one that could not be sent: it is tried again. */
function signed(step: string, sign: () => string): string {
  try {
    return sign();
  } catch (cause) {
    const nativeError = messageOf(cause);
    log.warn('context.inject.crypto.error', { step, errorMessage: nativeError });
    throw new AppError({
      code: NETWORK.NETWORK_OFFLINE,
      source: Source.SDK,
      details: { step, nativeError },
      cause,
    });
  }
}

function describeLocation(location: RequestLocation | null, spot?: object): PlainObject | null {
  const { position, address, places } = location?.getLocationContext() ?? {};
  const lines = address && location?.resolveAddress(address);
  const facts = {
    geo: position && { type: 'Point', coordinates: [position.lng, position.lat] },
    ...Object.fromEntries(ADDRESS_FIELDS.map((name) => [name, address?.[name]])),
    formatted: lines?.international,
    short: lines?.short,
    name: address?.placeName,
    spot,
    places: places?.length ? places : undefined,
  };
  const known = Object.entries(facts).filter(([, value]) => isFilled(value));
  return known.length > 0 ? Object.fromEntries(known) : null;
}

function describeInstallation({ id, app, device, locale, os, regions }: InstallationContext): string {
  const { key } = BASE_SETTINGS.Credentials.orvik.installation;
  return signed('encodeJWT', () => {
    // An empty key would sign, too, and anybody could do the same.
    if (!key) throw new Error('This build has no installation key');
    return encodeJWT({ id, app, device, locale, os, regions }, key);
  });
}

const signAccount = (installationId: string, time: number): string =>
  `Bearer ${signed('generateAccountSignature', () => generateAccountSignature(installationId, time, buildSettings.appSecret))}`;

/** The caller's value wins, whichever capitals its name has. */
function override(headers: Record<string, string>, own: Record<string, string> = {}): Record<string, string> {
  const names = new Set(Object.keys(own).map((name) => name.toLowerCase()));
  const rest = Object.entries(headers).filter(([name]) => !names.has(name.toLowerCase()));
  return { ...Object.fromEntries(rest), ...own };
}

export class ContextInjector {
  constructor(
    private readonly locationService: RequestLocation | null,
    private readonly getToken: (allowInvalidToken?: boolean) => Promise<string | null>,
  ) {}

  /** A copy of the request with its headers. */
  async injectAll(request: RemoteRequest, options: RemoteCallOptions = {}): Promise<RemoteRequest> {
    const date = new Date().toUTCString();
    const headers: Record<string, string> = {
      ...request.headers,
      'Content-Type': request.formData ? 'multipart/form-data' : 'application/json',
      Date: date,
      ...(request.idempotencyKey && { 'Idempotency-Key': request.idempotencyKey }),
    };
    // The server reads the time from the Date header, which has no fractions of a second.
    if (!options.skipAppAuth) Object.assign(headers, await this.describeCaller(request, options, Date.parse(date)));
    return { ...request, headers: override(headers, options.headers) };
  }

  private async describeCaller(
    { options: { allowInvalidToken } = {} }: RemoteRequest,
    { tenant, tenantResolved, spot, card, forceSignatureAuth }: RemoteCallOptions,
    time: number,
  ): Promise<Record<string, string>> {
    const location = describeLocation(this.locationService, spot);
    const [installation, token] = await Promise.all([getInstallationContext(), this.getToken(allowInvalidToken)]);
    const tenantCode = tenant || (tenantResolved ? null : DEFAULT_TENANT);
    return {
      Origin: getOriginHeader(),
      'x-amzn-trace-id': generateTraceId(),
      ...(tenantCode && { 'x-orvik-tenant': tenantCode }),
      ...(location && { 'x-orvik-location': textToBase64(JSON.stringify(location)) }),
      'x-orvik-install': describeInstallation(installation),
      ...(token && !forceSignatureAuth
        ? { Authorization: `Bearer ${token}` }
        : { 'x-orvik-signature': signAccount(installation.id, time) }),
      ...(card && { 'x-orvik-card': JSON.stringify({ id: card.id }) }),
    };
  }
}
