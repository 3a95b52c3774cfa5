import { act, fireEvent, screen } from '@testing-library/react-native';
import { AppError } from '@/core/errors/appError';
import { OFFER } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { delay } from '@/core/util/timing';
import { useRealmObject } from '@/data/hooks/live';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import {
  answer,
  dropCards,
  holdCards,
  lastOptions,
  pointCameraAt,
  press,
  redeemOffer,
  see,
  storedOffer,
} from '../testing/cards';
import { OfferCard } from './OfferCard';

let database: Database;
beforeEach(async () => {
  database = await holdCards();
});
afterEach(dropCards);

const used = new AppError({ code: OFFER.OFFER_WAS_REDEEMED, message: 'Used' });

function show(more: object = {}) {
  const onBusy = jest.fn();
  const offer = storedOffer(database, { barcode: '12345', name: 'Coffee', ...more });
  const card = <OfferCard offer={offer} width={300} height={600} onBusy={onBusy} />;
  return { ...draw(card, { database }), onBusy };
}

const slide = () =>
  act(async () => {
    fireEvent(screen.getByTestId('use-offer'), 'accessibilityAction', { nativeEvent: { actionName: 'activate' } });
  });
const showsCode = () => screen.queryByRole('button', { name: /^Code 12345/ }) !== null;

it('uses an offer when the person means it, and shows its code on a bright screen until it was read', async () => {
  const { onBusy } = show();
  const released = jest.fn();
  const stop = globalEventEmitter.on(Events.UI_SCROLL_UNLOCK, released);
  await slide();
  await answer('Cancel');
  expect([redeemOffer.mock.calls.length, released.mock.calls.length]).toEqual([0, 1]);
  stop();
  await slide();
  await answer('Use now');
  await see(() => expect([showsCode(), standIns.screenBrightness(), onBusy.mock.lastCall]).toEqual([true, 1, [true]]));
  expect(redeemOffer).toHaveBeenCalledTimes(1);
  await press(/^Done/);
  await see(() =>
    expect([showsCode(), standIns.screenBrightness(), onBusy.mock.lastCall]).toEqual([false, 0.5, [false]]),
  );
});

it('has no back where it is only looked at', async () => {
  const offer = storedOffer(database, { barcode: '12345' });
  draw(<OfferCard offer={offer} mode="front" width={300} height={600} />, { database });
  expect(screen.queryByRole('button', { name: 'Terms' })).toBeNull();
  await slide();
  await answer('Use now');
  await see(() => expect(redeemOffer).toHaveBeenCalledTimes(1));
  expect([showsCode(), standIns.screenBrightness()]).toEqual([false, 0.5]);
});

it.each([
  { what: 'nobody looks at a code', offer: { options: { skipCode: true } } },
  { what: 'the shop is on the web', offer: { redemption: { channels: ['online'] } } },
])('speaks of no till where $what', async ({ offer }) => {
  show(offer);
  await slide();
  expect(standIns.shownAlerts).toMatchObject([{ message: "This can't be undone." }]);
});

it('says since when a friend has what was given', () => {
  const sent = new Date(Date.now() - 5 * 3_600_000);
  const gift = { id: 'gift', sourceType: 'offer', sourceId: 'offer', mode: 'transfer', createdAt: sent };
  const recipient = { name: 'Kenji', mobile: '' };
  const sharings = [{ ...gift, recipient, when: { accepted: new Date(Date.now() - 3_600_000) } }];
  show({ state: 'transferred', when: { transferred: sent }, sharings });
  expect(screen.getByText('Accepted an hour ago')).toBeTruthy();
});

it('gives the screen its brightness back when the person leaves with the code in sight', async () => {
  const { unmount, onBusy } = show();
  await slide();
  await answer('Use now');
  await see(() => expect(standIns.screenBrightness()).toBe(1));
  unmount();
  expect([standIns.screenBrightness(), onBusy.mock.lastCall]).toEqual([0.5, [false]]);
});

it.each([
  ['at once', () => redeemOffer.mockRejectedValue(used)],
  ['before the code is drawn', () => redeemOffer.mockResolvedValue({ refusal: Promise.resolve(used) })],
  ['when the code shows already', () => redeemOffer.mockResolvedValue({ refusal: delay(50).then(() => used) })],
])('shows no code for an offer that is refused %s', async (_when, refuse) => {
  refuse();
  show();
  await slide();
  await answer('Use now');
  await see(() => screen.getByText(/already been used/));
  await see(() => expect([showsCode(), standIns.screenBrightness()]).toEqual([false, 0.5]));
});

function Held() {
  const offer = useRealmObject<Offer>('Offer', 'offer');
  return offer && <OfferCard offer={offer} width={300} height={600} />;
}

it('says that an offer was used elsewhere, also once it shows itself as used', async () => {
  redeemOffer.mockRejectedValue(used);
  const offer = storedOffer(database, { redemption: { limit: 1, remain: 1 } });
  draw(<Held />, { database });
  await slide();
  await answer('Use now');
  await see(() => screen.getByText(/already been used/));
  // The refusal has brought the offer as the server knows it.
  const known = { state: 'redeemed', redemption: { limit: 1, remain: 0 }, when: { redeemed: new Date() } };
  await act(async () => void database.write(() => OfferModel.update(database, offer, known)));
  await see(() => screen.getAllByText('Used'));
  screen.getByText(/already been used/);
});

describe('an offer that the shop has to allow', () => {
  const actions = [{ object: 'interact', action: 'dialog', data: { title: 'Enjoy' } }];
  const byScan = { redemption: { authorize: 'scan' }, options: { actions } };
  const ran = () => jest.mocked(getPartyServices().actionService.execute).mock.calls.length;
  beforeEach(() => jest.spyOn(getPartyServices().actionService, 'execute'));

  it('is used by the till’s code', async () => {
    show(byScan);
    const isScanning = () => screen.queryByRole('button', { name: 'Close' }) !== null;
    await press('Scan to use');
    await see(() => expect(isScanning()).toBe(true));
    await act(async () => void standIns.pressBack());
    await see(() => expect(isScanning()).toBe(false));
    expect(redeemOffer).not.toHaveBeenCalled();
    await press('Scan to use');
    await pointCameraAt('CODE128', 'TILL-7');
    await see(() => expect(ran()).toBe(1));
    const through = { id: 'TILL-7', type: 'pos' };
    expect(lastOptions()).toMatchObject({ channel: 'qr', authorizationData: { method: 'scan', data: { through } } });
  });

  it('does nothing for any other code', async () => {
    redeemOffer.mockRejectedValue(used);
    show(byScan);
    await press('Scan to use');
    await pointCameraAt('CODE128', 'NOODLES');
    await see(() => screen.getByText(/already been used/));
    expect(ran()).toBe(0);
  });
});

it('never says that a use lies ahead, though the clock was set back since', () => {
  show({ state: 'redeemed', redemption: { limit: 1, remain: 0 }, when: { redeemed: new Date(Date.now() + 5000) } });
  expect(screen.getByText('just now')).toBeTruthy();
});
