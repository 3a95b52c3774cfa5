/** Cards of offers and tickets as people hold them, with a till that answers as told. */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { createOrvikCodeService } from '@/scanning/ownCodeService';
import { holdCode } from '@/scanning/testing/holdCode';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import type { RedemptionOptions } from '../redemption/redemptions';
import { givenOffer } from './given';

export const redeemOffer = jest.fn();
export const checkIn = jest.fn();
const locate = jest.fn();
/** Null where the phone can't tell. */
export const holdPosition = (position: { lat: number; lng: number } | null) =>
  position ? locate.mockResolvedValue(position) : locate.mockRejectedValue(new Error('No signal'));

/** What the service was last asked with, besides the offer and the person. */
export const lastOptions = (): RedemptionOptions | undefined => redeemOffer.mock.lastCall?.[2];

export async function holdCards(): Promise<Database> {
  await globalI18nManager.init();
  resetGlobalThrottle();
  redeemOffer.mockReset().mockResolvedValue({ refusal: Promise.resolve(null) });
  checkIn.mockReset().mockResolvedValue({ success: true, errors: [], warnings: [] });
  holdPosition({ lat: 1, lng: 103 });
  const card = { id: 'card', masterId: 'club' };
  setPartyServices({
    offerService: { redeemOffer },
    offerIntegrationService: {
      processMultiChannelRedemption: (id: string, personId: string, channel: string, options: RedemptionOptions) =>
        redeemOffer(id, personId, { ...options, channel }),
    },
    personService: { getPersonId: () => 'mia', getPerson: () => null },
    cardRepository: { findById: async () => card },
    spotSessionManager: { getActiveSessionsByCard: async () => [], checkIn },
    locationService: { getCurrentPosition: locate },
    permissionRepository: { checkPermission: async () => ({ status: 'allowed' }) },
    orvikCodeService: createOrvikCodeService(globalEventEmitter, {} as never),
    actionService: { execute: async () => ({ success: true, uiActions: [] }) },
  } as unknown as PartyServices);
  return openTestDatabase();
}

export function dropCards(): void {
  clearPartyServices();
  standIns.reset();
}

/** Stored, because parts of a card follow their record. */
export const storedOffer = (database: Database, more: object) =>
  database.write(() => OfferModel.create(database, { ...givenOffer(), cardId: 'card', personId: 'mia', ...more }));

export const press = (name: string | RegExp) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });

/** Waits for what people see, however busy the machine is. */
export const see = (look: () => void) => waitFor(look, { timeout: 20_000 });

export const answer = (button: string) => act(async () => standIns.pressAlertButton(button));

export const pointCameraAt = (...code: Parameters<typeof holdCode>) => act(() => holdCode(...code));
