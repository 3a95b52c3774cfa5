/** Opens the scanner and does what the code is for: from the wallet, from a card, from a link. */

import type { Asker } from '@/actions/asker';
import { isFailureKnown } from '@/actions/uiActions';
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { getField, getText } from '@/core/util/objects';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { showErrorToast, showInfoToast } from '@/shared/ui/overlays/toasts';
import type { CodeOrigin } from './ownCode/services';
import { isOrvikCode } from './ownCodes';
import { leadToBrand } from './scanner/cardMatching';
import { handleGenericScanFallback } from './scanner/genericFallback';
import type { ScanWishes } from './scanner/ScannerCore';
import type { DetectedBarcode } from './scanRecords';
import { showScanner } from './showScanner';

const log = logger('scanAnything');

/**
 * Somebody who was checked in and sees nothing else learns of it only from this. `run` answers whether something
 * comes up.
 */
async function tellOfCheckIn(run: () => Promise<boolean>): Promise<void> {
  let checkIn: unknown;
  let isLedOn = false;
  const stops = [
    globalEventEmitter.on(Events.LOCATION_SPOT_CHECK_IN, (news) => {
      checkIn = news;
    }),
    globalEventEmitter.on(Events.NAVIGATION_REQUESTED, () => {
      isLedOn = true;
    }),
  ];
  try {
    isLedOn = (await run()) || isLedOn;
  } finally {
    for (const stop of stops) stop();
  }
  if (!checkIn || isLedOn || !hasPartyServices()) return;
  const place = await getPartyServices().placeRepository.findById(getText(checkIn, 'place.id') ?? '');
  if (place?.name) await showInfoToast(translate('places.at', { name: place.name }));
}

const CHECK_INS: readonly string[] = ['order.at', 'location.checkin', 'location.setspot'];

/** Why a place takes nobody in, its command tells in terms of its own. */
function explain({ decoded }: DetectedBarcode, reason: unknown): string {
  const { object, action } = decoded?.payload ?? {};
  return CHECK_INS.includes(`${object}.${action}`) ? translate('spot.checkInFailed') : errMessage(reason);
}

/** Never fails: the person reads what went wrong, unless they have signed out meanwhile. */
async function act(code: DetectedBarcode, origin: CodeOrigin, isSignedIn: () => boolean): Promise<void> {
  if (!isOrvikCode(code.value)) {
    await handleGenericScanFallback(code);
    return;
  }
  try {
    const { orvikCodeService } = getPartyServices();
    await tellOfCheckIn(async () => {
      const result = await orvikCodeService.run(code.value, { ...origin, decoded: code.decoded });
      const { success, data, error, uiActions } = result;
      if (!success && !isFailureKnown(result) && isSignedIn()) await showErrorToast(explain(code, error));
      // The tickets that let the person in show themselves.
      return uiActions.length > 0 || getField(data, 'ticketIds', 'list') !== undefined;
    });
  } catch (cause) {
    log.warn('A scanned code led nowhere', {}, cause);
    if (isSignedIn()) await showErrorToast(errMessage(cause));
  }
}

/** For a code that was opened as a link, which may have stood on a page. */
export async function followCode(url: string, asker?: Asker): Promise<void> {
  const services = getPartyServices();
  await act(
    { value: url, rawValue: url, type: 'QRCODE', format: 'QRCODE' },
    { asker, way: 'link' },
    () => hasPartyServices() && getPartyServices() === services,
  );
}

export async function scanAnything(
  wishes: ScanWishes = {},
  origin: CodeOrigin = {},
  onCode?: (code: DetectedBarcode) => void,
): Promise<void> {
  const services = getPartyServices();
  const isSignedIn = () => hasPartyServices() && getPartyServices() === services;
  // Longer than the scanner's own: a pop-up would cover what comes of the code.
  store.dispatch(lock(DND_ALL));
  try {
    const { barcode, error } = await showScanner(wishes);
    if (error) await showErrorToast(errMessage(error));
    if (!barcode || !isSignedIn()) return;
    onCode?.(barcode);
    // Who scans from within a card wants nothing of another one.
    const isCardWanted = !origin.cardContext && !isOrvikCode(barcode.value);
    if (isCardWanted && (await leadToBrand(barcode.value))) return;
    await act(barcode, { ...origin, way: 'scan' }, isSignedIn);
  } finally {
    // The holds of the next person are not this one's to release.
    if (isSignedIn()) {
      store.dispatch(release(DND_ALL));
      globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_ALL }, 'scanAnything');
    }
  }
}
