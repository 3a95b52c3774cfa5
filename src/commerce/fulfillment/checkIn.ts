/** Finds out at which table or machine the person is, by the code or the tag there, and checks them in. */
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { CheckinMethodType, SpotErrorCode, type SpotSession } from '@/location/spots/types';
import { isNfcSupported } from '@/scanning/nfcStatus';
import { isOrvikCode } from '@/scanning/ownCodes';
import { readNfcTag } from '@/scanning/readNfcTag';
import { showScanner } from '@/scanning/showScanner';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import type { BagPolicy } from '../policy/bagPolicy';
import { spotSessionToFulfillmentMethod } from '../service/fulfillments';
import type { FulfillmentType, PickupLocationType } from '../vocabulary';
import type { FulfillmentChoice } from './fulfillmentChoice';
import { CheckInRefused, failed, programsOf, refuse, refuseOtherPrograms, spotOf } from './spotCodes';
import { checkInMethodsOf } from './types';

const log = logger('OnPremiseCheckIn');
const SESSION_WITHIN_MS = 3000;
const BETWEEN_LOOKS_MS = 100;
/** Metres; they only go along, since nobody's position is compared here. */
const GPS = { requireValidation: false, maxDistance: 100, minAccuracy: 65, allowFallback: true };

interface Wanted {
  readonly type: FulfillmentType;
  readonly pickupType?: PickupLocationType;
  readonly cardId: string;
  readonly masterId?: string;
  readonly policy?: BagPolicy;
}

interface ReadCode {
  readonly text: string;
  readonly method: (typeof CheckinMethodType)['NFC' | 'QR'];
  /** When it was read: an earlier check-in is no answer to it. */
  readonly at: number;
}

/** Null when the person has gone back. */
async function readTagText(hasCodes: boolean): Promise<string | null | undefined> {
  // Undecoded: a code that runs an action has to be handed on as it is.
  const description = hasCodes ? translate('spot.touchTable') : undefined;
  const leave = hasCodes ? translate('form.scan') : undefined;
  const reading = await readNfcTag('on-premise-check-in', { decode: false, description, leave });
  if (reading.cancelled) return reading.hasGoneBack ? null : undefined;
  const text = reading.rawTag?.records[0]?.payload;
  if (!text) throw refuse('spot.unreadableCode');
  return text;
}

async function readCameraText(): Promise<string | undefined> {
  const { barcode, cancelled, error } = await showScanner({
    description: translate('spot.scanTable'),
    barcodeTypes: ['QRCODE'],
  });
  if (error) throw error;
  return cancelled ? undefined : barcode?.value;
}

/** With both at hand the tag comes first; whoever finds none scans the code. */
async function readCode({ type, policy }: Wanted): Promise<ReadCode | undefined> {
  const methods = checkInMethodsOf(type, policy?.fulfillments) ?? [];
  const hasTags = (methods.length === 0 || methods.includes('nfc')) && (await isNfcSupported());
  const hasCodes = !hasTags || methods.some((method) => method !== 'nfc');
  if (hasTags) {
    const text = await readTagText(hasCodes).catch((cause: unknown) => {
      if (!hasCodes) throw cause;
      log.info('A tag can’t be read: the camera takes over', {}, cause);
      return undefined;
    });
    if (text) return { text, method: CheckinMethodType.NFC, at: Date.now() };
    if (text === null) return undefined;
  }
  const text = hasCodes ? await readCameraText() : undefined;
  return text ? { text, method: CheckinMethodType.QR, at: Date.now() } : undefined;
}

async function waitForSession(cardId: string, since: number): Promise<SpotSession | undefined> {
  const { spotSessionManager } = getPartyServices();
  for (let waited = 0; waited <= SESSION_WITHIN_MS; waited += BETWEEN_LOOKS_MS) {
    const session = await spotSessionManager.getActiveSession(cardId);
    if (session?.spot && session.checkedInAt >= since) return session;
    await delay(BETWEEN_LOOKS_MS);
  }
  return undefined;
}

/** The code does the check-in itself. Nothing when it has led to a card that the person lacks. */
async function runCode({ text, at }: ReadCode, { cardId, masterId }: Wanted): Promise<SpotSession | undefined> {
  let isInvited = false;
  const follow = () => {
    isInvited = true;
  };
  const invitations = [Events.CARD_REGISTRATION_REQUESTED, Events.CARD_ZARBO_ACCEPT] as const;
  const releases = invitations.map((event) => globalEventEmitter.on<string>(event, follow));
  try {
    const cardContext = masterId ? { id: cardId, masterId } : undefined;
    const isDone = await getPartyServices().orvikCodeService.handle(text, { cardContext, way: 'scan' });
    if (isInvited) return undefined;
    const session = isDone ? await waitForSession(cardId, at) : undefined;
    if (isInvited || session) return session;
    throw failed();
  } finally {
    for (const release of releases) release();
  }
}

async function checkInWith(code: ReadCode, wanted: Wanted): Promise<SpotSession | undefined> {
  const { orvikCodeService, spotSessionManager } = getPartyServices();
  const payload = isOrvikCode(code.text) ? (await orvikCodeService.decode(code.text)).payload : undefined;
  const { cardId, masterId, type } = wanted;
  refuseOtherPrograms(payload, masterId);
  if (payload?.object === 'action' && payload.action === 'execute') return runCode(code, wanted);
  const sessionOptions = masterId ? { cardMasterIds: [masterId] } : undefined;
  const options = {
    cardId,
    fulfillments: [type],
    gpsValidation: GPS,
    admittedMasterIds: programsOf(payload),
    sessionOptions,
  };
  const { success, session, errors } = await spotSessionManager.checkIn(
    spotOf(code.text, payload),
    options,
    code.method,
  );
  if (errors?.[0]?.code === SpotErrorCode.CARD_NOT_ALLOWED) throw refuse('spot.tryDifferentCode');
  if (!success || !session) throw failed();
  return session;
}

/** Null when the person gave up, or was told why it can't be. */
export async function checkInForBag(wanted: Wanted): Promise<FulfillmentChoice | null> {
  try {
    const code = await readCode(wanted);
    const session = code && (await checkInWith(code, wanted));
    return session ? spotSessionToFulfillmentMethod(session, wanted.type, wanted.pickupType) : null;
  } catch (cause) {
    log.warn('Nobody is checked in', { cardId: wanted.cardId }, cause);
    const { title, message } = cause instanceof CheckInRefused ? cause : failed(errMessage(cause));
    await showErrorDialog({ title, message, buttons: 'ok' });
    return null;
  }
}
