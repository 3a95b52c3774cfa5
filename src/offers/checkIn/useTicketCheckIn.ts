/**
 * Lets the holder of a ticket in: the staff looks at its code, or the person reads the venue's. Each
 * ticket on the screen has a check-in of its own.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { arriveAt } from '@/actions/commands/engage/arrival';
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { CheckinMethodType } from '@/location/spots/types';
import type { Position } from '@/location/types';
import { isNfcSupported } from '@/scanning/nfcStatus';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { type ReadCode, readTag, scanCode } from '../reading/readCode';
import { needsPosition, placeIdOf } from '../redemption/places';
import { isToldAlready, type RedemptionOptions, type RedemptionResult } from '../redemption/redemptions';
import { redeemOffer } from '../useShownOffers';
import { isFor, toVenueCode, type VenueCode } from './venueCode';

const log = logger('useTicketCheckIn');
/** For so long the person sees that they are in. */
export const SUCCESS_MS = 2000;

type Status = 'idle' | 'processing' | 'success' | 'error';

interface TicketCode {
  /** Resolves when the staff has seen the code, and fails when it went out of sight before. */
  show(): Promise<void>;
  hide(): void;
}

async function refuse(message: string, title: TranslationKey = 'spot.cannotCheckIn'): Promise<false> {
  await showSystemDialog({ title: translate(title), message });
  return false;
}

async function resolveCheckInMode({ checkin }: Pick<Offer, 'checkin'>): Promise<'display' | 'scan'> {
  if (checkin?.mode === 'auto') return (await isNfcSupported()) ? 'scan' : 'display';
  return checkin?.mode === 'display' ? 'display' : 'scan';
}

/** Undefined when nobody asks for it, null when it can't be had. */
async function positionFor(ticket: Offer): Promise<Position | null | undefined> {
  if (!needsPosition(ticket)) return undefined;
  try {
    return await getPartyServices().locationService.getCurrentPosition({ enableHighAccuracy: true });
  } catch (cause) {
    log.warn('No position for the check-in', {}, toAppError(cause));
    return null;
  }
}

const sayWhereNot = () => refuse(translate('spot.locationUnavailable'), 'spot.locationRequired');

/** The seat's own widgets come with the check-in, and the card is checked in at the place. */
async function arrive(
  { cardId, bookingId, checkin }: Offer,
  spot: PlainObject | undefined,
  method: CheckinMethodType,
): Promise<void> {
  const resourceId = checkin?.resourceId;
  const place = resourceId ? { ...spot, resourceId } : spot;
  if (!cardId || !place) return;
  const { spotSessionManager, cardRepository } = getPartyServices();
  const card = getText(place, 'placeId') ? await cardRepository.findById(cardId) : null;
  if (card) await arriveAt(place, card, method, spotSessionManager);
  const context = bookingId ? { bookingId } : undefined;
  emitSystemEvent(Events.WIDGET_CHECKIN, { cardId, mode: 'attendee', spot: place, context });
}

async function readVenueCode(): Promise<ReadCode | null> {
  if (await isNfcSupported()) {
    try {
      return await readTag('ticket-check-in', translate('ticket.checkIn.tagHint'));
    } catch (cause) {
      // Switched off, for one: there may be a printed code as well.
      log.info('No tag, the camera takes over', {}, cause);
    }
  }
  return scanCode(translate('ticket.checkIn.scanHint'), ['QRCODE']);
}

/** The venue's code if it lets this ticket in; otherwise the person has been told why not. */
async function findVenueCode(ticket: Offer): Promise<(VenueCode & { readonly by: ReadCode['by'] }) | null> {
  const read = await readVenueCode();
  if (!read) return null;
  const code = toVenueCode(read);
  if (!code) {
    await refuse(translate('spot.unrecognizedCode'));
    return null;
  }
  const card = ticket.cardId ? await getPartyServices().cardRepository.findById(ticket.cardId) : null;
  const reason = !isFor(code, ticket, card?.masterId)
    ? 'spot.invalidCode'
    : placeIdOf(ticket) && !code.spot && 'spot.venueCodeRequired';
  if (reason) {
    await refuse(translate(reason));
    return null;
  }
  return { ...code, by: read.by };
}

async function confirmDisplay({ redemption }: Offer): Promise<boolean> {
  const count = Math.max(0, (redemption?.remain ?? 1) - 1);
  const buttons = [
    { title: translate('buttons.cancel'), style: 'cancel' as const },
    { title: translate('spot.checkIn') },
  ];
  const message = translate('offer.redeem.checkInMessage', { count });
  return (await showSystemDialog({ title: translate('offer.redeem.checkInTitle'), message, buttons })) === 1;
}

export function useTicketCheckIn(code?: TicketCode) {
  const [status, setStatus] = useState<Status>('idle');
  /** What the person was told when the last one came to nothing. */
  const [error, setError] = useState<string | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined);
  const isRunning = useRef(false);
  const display = useRef(code);
  useEffect(() => {
    display.current = code;
  });
  useEffect(() => () => clearTimeout(timer.current), []);

  return useMemo(() => {
    const become = (next: Status): void => {
      clearTimeout(timer.current);
      setStatus(next);
    };
    const succeed = (): true => {
      become('success');
      feel('notificationSuccess');
      timer.current = setTimeout(() => setStatus('idle'), SUCCESS_MS);
      return true;
    };
    const fail = (reason: string): void => {
      become('error');
      setError(reason);
      feel('notificationError');
    };
    const reset = (): void => {
      become('idle');
      setError(null);
    };
    const redeem = async (ticket: Offer, options: RedemptionOptions): Promise<RedemptionResult | null> => {
      become('processing');
      try {
        return await redeemOffer(ticket.id, options);
      } catch (cause) {
        const failure = toAppError(cause);
        const reason = errMessage(failure);
        fail(reason);
        if (!isToldAlready(failure)) await refuse(reason);
        return null;
      }
    };

    const checkInByCode = async (ticket: Offer): Promise<boolean> => {
      const { current } = display;
      if (!ticket.barcode || !current) return refuse(translate('spot.unrecognizedCode'));
      const location = await positionFor(ticket);
      if (location === null) return sayWhereNot();
      if (!(await confirmDisplay(ticket))) return false;
      const authorizationData = { method: 'manual', action: 'authorize', data: { masterIds: [ticket.masterId] } };
      const result = await redeem(ticket, { channel: CheckinMethodType.MANUAL, authorizationData, location });
      if (!result) return false;
      let isRefused = false;
      void result.refusal.then((cause) => {
        if (!cause) return;
        isRefused = true;
        current.hide();
        void refuse(errMessage(cause));
      });
      try {
        await current.show();
      } catch {
        // Used all the same; its code can be shown again.
        become('idle');
        return !isRefused;
      }
      if (isRefused) {
        become('idle');
        return false;
      }
      await arrive(ticket, undefined, CheckinMethodType.MANUAL);
      return succeed();
    };

    const checkInByVenue = async (ticket: Offer): Promise<boolean> => {
      const venue = await findVenueCode(ticket);
      if (!venue) return false;
      become('processing');
      const location = await positionFor(ticket);
      if (location === null) {
        become('idle');
        return sayWhereNot();
      }
      const { by: channel, authorizationData, through, spot, isAuthorized } = venue;
      const options = { channel, authorizationData, through, spot, location, isAuthorized };
      if (!(await redeem(ticket, options))) return false;
      await arrive(ticket, spot, channel);
      return succeed();
    };

    const checkInOne = async (ticket: Offer): Promise<boolean> =>
      (await resolveCheckInMode(ticket)) === 'display' ? checkInByCode(ticket) : checkInByVenue(ticket);

    /** One at a time: there is one camera, and one code on the screen. */
    const alone = async (work: () => Promise<boolean>): Promise<boolean> => {
      if (isRunning.current) return false;
      isRunning.current = true;
      setError(null);
      try {
        return await work();
      } catch (cause) {
        log.warn('Check-in failed', {}, toAppError(cause));
        const reason = translate('ticket.checkIn.failed');
        fail(reason);
        return await refuse(reason);
      } finally {
        isRunning.current = false;
      }
    };

    return {
      isProcessing: status === 'processing',
      isSuccess: status === 'success',
      error,
      reset,
      checkIn: (ticket: Offer) => alone(() => checkInOne(ticket)),
      /** Each with a scan of its own; one that is refused or called off ends the rest. */
      checkInAll: (tickets: readonly Offer[]) =>
        alone(async () => {
          const [first] = tickets;
          if (!first) return false;
          if ((await resolveCheckInMode(first)) === 'display') return checkInByCode(first);
          for (const ticket of tickets) if (!(await checkInByVenue(ticket))) return false;
          return true;
        }),
    };
  }, [status, error]);
}
